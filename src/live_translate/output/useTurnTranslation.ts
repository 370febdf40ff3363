import { useIsFocused, useNavigation } from "@react-navigation/native";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { AppNavigation, LiveTranslateRouteParams } from "#/routes/params";
import type { Language } from "#/services/records";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { useWatched } from "#/state/Watched";
import { findInputLanguage, type LanguagePair } from "./inputLanguage";
import { describeTurn, takeTranslation } from "./turns";

interface TurnOptions {
  params: LiveTranslateRouteParams;
  text: string;
  driver?: Language;
  responder?: Language;
}

/**
 * Translates the screen's text when it is first seen, and again when the text, a language or the patient's
 * gender has changed by the time the user is back.
 */
export function useTurnTranslation({ params, text, driver, responder }: TurnOptions) {
  const navigation = useNavigation<AppNavigation>();
  const isFocused = useIsFocused();
  const gender = useAppSelector(selectTargetGender);
  const [translation] = useState(() => takeTranslation(params));
  const state = useWatched(translation.state);
  useEffect(() => translation.cancel, [translation]);

  const { inputLanguageCode } = params;
  const driverCode = driver?.languageCode;
  const responderCode = responder?.languageCode;
  const conversation = { text, driver, responder, gender };
  const previous = useRef<LanguagePair>(undefined);
  const follow = useEffectEvent(() => {
    const pair = { driver: driverCode, responder: responderCode };
    const input = findInputLanguage(pair, inputLanguageCode, previous.current);
    previous.current = pair;
    if (input !== inputLanguageCode) navigation.setParams({ inputLanguageCode: input });
    void translation.follow(describeTurn(conversation, input));
  });
  useEffect(() => {
    if (isFocused) follow();
  }, [isFocused, text, gender, inputLanguageCode, driverCode, responderCode]);

  const tryAgain = () => void translation.translate(describeTurn(conversation, inputLanguageCode));
  return { ...state, isFocused, tryAgain };
}
