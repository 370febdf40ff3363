import { type RouteProp, useRoute } from "@react-navigation/native";
import type { RouteParams } from "#/routes/params";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useSides } from "../buttons/useSides";
import { LiveTranslateInputScreen } from "./LiveTranslateInputScreen";

/** Takes one turn. Each turn has a screen of its own, which inherits nothing from the one before. */
export function LiveTranslateInputScreenHoc() {
  const { params = {} } = useRoute<RouteProp<RouteParams, "GlobalLiveTranslateInput">>();
  const { driver, responder } = useSides(params.isGlobal);
  const named = [driver.language, responder.language].find(
    (language) => language?.languageCode === params.inputLanguageCode,
  );
  // An address from elsewhere may name a language that nobody speaks here.
  const speaker = params.inputRole === LiveTranslateRole.Responder ? responder : driver;
  const language = named ?? speaker.language;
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
