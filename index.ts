// First, since every module after it makes styles.
import "#/platform/styles";
import { inTurns } from "#/platform/turns";

// The saved state is on its way while the code is being read.
inTurns([
  () => require("#/core/savedState/savedTexts"),
  () => require("@react-navigation/stack"),
  () => require("#/core/earlyQuestions"),
  () => require("#/core/start"),
]);
