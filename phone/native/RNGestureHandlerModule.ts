// No gesture ever starts here, since the journeys only press.
import { reactModule } from "../machine/modules";

reactModule("RNGestureHandlerModule", () => ({
  handleSetJSResponder: () => {},
  handleClearJSResponder: () => {},
  createGestureHandler: () => {},
  attachGestureHandler: () => {},
  updateGestureHandler: () => {},
  dropGestureHandler: () => {},
  flushOperations: () => {},
  install: () => true,
}));
