/*
 * Connects a screen to the shared `turnTranslator`: effects ask for the translation, log it once
 * shown and cancel it when the screen goes, while the result itself is read from the turn in the
 * store.
 */
import { useIsFocused } from "@react-navigation/native";
import { useEffect, useEffectEvent } from "react";
import type { Language } from "#/services/records";
import { selectTargetGender } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import type { SpokenTurn } from "../turns/SpokenTurn";
import { describeTurn, logShownTurn, turnTranslator } from "../turns/translateTurn";

/**
 * Translates a turn when it is first shown, and again if a language or the patient's gender has changed when the user
 * returns.
 */
export function useTurnTranslation(
  turn: SpokenTurn | undefined,
  source: Language | undefined,
  target: Language | undefined,
) {
  const isFocused = useIsFocused();
  const gender = useAppSelector(selectTargetGender);
  const [from, into] = [source?.languageCode, target?.languageCode];
  const id = turn?.id;
  // Reads the store when called, not when rendered, so a retry uses the current state.
  const describe = () => describeTurn(getStore().getState(), id);
  const follow = useEffectEvent(() => {
    const asked = describe();
    if (asked) void turnTranslator.follow(asked);
  });
  useEffect(() => {
    if (isFocused) follow();
  }, [isFocused, id, gender, from, into]);
  // Runs when the turn changes or the screen unmounts, but not when it merely loses the focus.
  useEffect(() => () => void (id !== undefined && turnTranslator.cancel(id)), [id]);

  const { languages } = turn ?? {};
  // Hides a result made for other languages: one from `en-US` into `es-ES` is ignored once the
  // target is `ar-SY`, and the turn counts as translating again.
  const isItsOwn = languages?.source === from && languages?.target === into;
  const { verified, machine, hasFailed = false } = (isItsOwn && turn?.translation) || {};
  const isShown = isFocused && (!!verified || !!machine);
  useEffect(() => {
    if (!isShown || id === undefined) return undefined;
    // Deferred, so that the result is shown and played first.
    const logging = setTimeout(() => logShownTurn(id));
    return () => clearTimeout(logging);
  }, [isShown, id, verified, machine]);
  // Without text or with one language on both sides nothing is awaited, so no loading state is
  // shown.
  const isPossible = !!turn?.text.trim() && !!from && !!into && from !== into;
  return {
    verified,
    machine,
    hasFailed,
    isTranslating: isPossible && !verified && !machine && !hasFailed,
    isFocused,
    tryAgain: () => {
      const asked = describe();
      if (asked) void turnTranslator.translate(asked);
    },
  };
}
