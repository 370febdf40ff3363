import { appTextsReducer } from "./appTextsSection";
import { contentEntryPointsReducer } from "./contentEntryPointsSection";
import { contentGroupsReducer } from "./contentGroupsSection";
import { labelImagesReducer } from "./labelImagesSection";
import { languagesReducer } from "./languagesSection";
import { translationsReducer } from "./translationsSection";

/** The sections with the backend's phrases, texts and languages. */
export const contentReducers = {
  languages: languagesReducer,
  appTexts: appTextsReducer,
  translations: translationsReducer,
  labelImages: labelImagesReducer,
  contentGroupsState: contentGroupsReducer,
  contentEntryPointsState: contentEntryPointsReducer,
};
