// These start to load the saved state and the first responses of the backend before the rest of the code runs.
import "#/core/savedState/savedTexts";
import "#/core/earlyQuestions";
import "#/core/start";
