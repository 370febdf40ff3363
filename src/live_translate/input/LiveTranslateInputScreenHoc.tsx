import { type RouteProp, useRoute } from "@react-navigation/native";
import type { RouteParams } from "#/routes/params";
import { selectUserLocale } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { selectLanguages } from "#/texts/languagesSection";
import { LiveTranslateInputScreen } from "./LiveTranslateInputScreen";

/** Takes one turn. Each turn has a screen of its own, which inherits nothing from the one before. */
export function LiveTranslateInputScreenHoc() {
  const { params = {} } = useRoute<RouteProp<RouteParams, "GlobalLiveTranslateInput">>();
  const language = useAppSelector((state) =>
    selectLanguages(state)[selectUserLocale(state) ?? ""]?.find(
      ({ languageCode }) => languageCode === params.inputLanguageCode,
    ),
  );
  if (!language) return null;
  const preferred = language.dialects.find(
    ({ cultureCode }) => cultureCode === params.preferredDialectCultureCode,
  );
  return (
    <LiveTranslateInputScreen
      key={`lt-input-${params.cycleId ?? 0}`}
      sourceLanguage={language}
      dialectCultureCode={(preferred ?? language.dialects[0])?.cultureCode}
      params={params}
    />
  );
}
