// No finger moves here but for a press, so that no gesture ever begins.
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
