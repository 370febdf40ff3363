import { useIsFocused, useNavigation } from "@react-navigation/native";
import { useEffect, useEffectEvent, useRef, useState, useSyncExternalStore } from "react";
import type { AppNavigation, LiveTranslateRouteParams } from "#/routes/params";
import type { Culture, Language } from "#/services/records";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { findInputLanguage, type LanguagePair } from "./inputLanguage";
import { TurnTranslation } from "./TurnTranslation";
import { createTurnTranslationMeans } from "./turnTranslationMeans";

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
  const [translation] = useState(() => new TurnTranslation(createTurnTranslationMeans(params)));
  const state = useSyncExternalStore(translation.subscribe, translation.getState);
  const previous = useRef<LanguagePair>(undefined);
  useEffect(() => translation.cancel, [translation]);

  const translate = (input: Culture | undefined) => {
    const isFromDriver = input === driver?.languageCode;
    const [source, target] = isFromDriver ? [driver, responder] : [responder, driver];
    const spoken = text.trim();
    const turn =
      spoken && source && target && source !== target
        ? { text: spoken, source, target, gender, isFromDriver }
        : undefined;
    void translation.translate(turn);
  };

  const inputLanguageCode = params.inputLanguageCode;
  const driverCode = driver?.languageCode;
  const responderCode = responder?.languageCode;
  const done = useRef<string>(undefined);
  const follow = useEffectEvent(() => {
    const pair = { driver: driverCode, responder: responderCode };
    const input = findInputLanguage(pair, inputLanguageCode, previous.current);
    previous.current = pair;
    if (input !== inputLanguageCode) navigation.setParams({ inputLanguageCode: input });
    const wanted = JSON.stringify([text, gender, input, driverCode, responderCode]);
    if (wanted === done.current) return;
    done.current = wanted;
    translate(input);
  });
  useEffect(() => {
    if (isFocused) follow();
  }, [isFocused, text, gender, inputLanguageCode, driverCode, responderCode]);

  return { ...state, isFocused, tryAgain: () => translate(inputLanguageCode) };
}
