// The saved state and the first answers of the backend are on their way while the code is being read.
import "#/core/savedState/savedTexts";
import "#/core/earlyQuestions";
import "#/core/start";
