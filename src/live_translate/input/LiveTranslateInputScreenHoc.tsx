/*
 * Finds the turn named by the route, works out its language and dialect from the speaker's side,
 * and renders the input screen with them. If the store has no such turn, an effect begins one and
 * writes its id to the route, so a later render finds it. Until then, or while the speaker's side
 * has no language, nothing is shown.
 */
import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { useEffect, useEffectEvent } from "react";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { useSides } from "../buttons/useSides";
import { createLiveTranslateCycleId } from "../cycles/cycleIds";
import { beginTurn, selectTurn } from "../liveTranslateSection";
import { LiveTranslateInputScreen } from "./LiveTranslateInputScreen";

/** The input screen of one turn. Its key gives each turn a fresh state. */
export function LiveTranslateInputScreenHoc() {
  const { params = {} } = useRoute<RouteProp<RouteParams, "GlobalLiveTranslateInput">>();
  const turn = useAppSelector((state) => selectTurn(state, params.cycleId));
  const sides = useSides(turn?.questionId !== undefined);
  // Called before the early returns, since it is a hook and has its work to do just when there is
  // no turn.
  useBeginUnknownTurn(!turn);
  if (!turn) return null;
  const { language, dialect } = sides[turn.speaker];
  if (!language) return null;
  // A chosen dialect that the language doesn't list gives way to the first one listed. Without any
  // dialects the code is undefined.
  const preferred = language.dialects.find(({ cultureCode }) => cultureCode === dialect);
  return (
    <LiveTranslateInputScreen
      key={`lt-input-${turn.id}`}
      turn={turn}
      sourceLanguage={language}
      dialectCultureCode={(preferred ?? language.dialects[0])?.cultureCode}
      params={params}
    />
  );
}

/** Begins a turn where the route's is unknown, as after a reload or from a copied address. */
function useBeginUnknownTurn(isUnknown: boolean): void {
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  const { params = {} } = useRoute<RouteProp<RouteParams, "GlobalLiveTranslateInput">>();
  const { driver, responder } = useSides();
  const begin = useEffectEvent(() => {
    const { cycleId: id = createLiveTranslateCycleId(), inputLanguageCode, labelId } = params;
    // The responder is taken as the speaker only if the language tells the sides apart. With "de"
    // for the responder and "en" for the driver, "de" means the responder; if both have "de", it
    // means the driver. An `inputRole` in the params overrules this.
    const isPatients =
      inputLanguageCode !== undefined &&
      inputLanguageCode === responder.language?.languageCode &&
      inputLanguageCode !== driver.language?.languageCode;
    const { Driver, Responder } = LiveTranslateRole;
    const speaker = params.inputRole ?? (isPatients ? Responder : Driver);
    dispatch(beginTurn({ id, speaker, questionId: labelId }));
    // Only a press may open the microphone, not the browser's forward button.
    navigation.setParams({ cycleId: id, inputMode: "text" });
  });
  useEffect(() => {
    if (isUnknown) begin();
  }, [isUnknown]);
}
