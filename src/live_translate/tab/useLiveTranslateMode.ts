/*
 * Holds which mode the tab is in and reconciles it with what the route requests and what the
 * organization and the languages permit. A request is copied into state during rendering and then
 * cleared from the route, after which the user's choices change the state alone.
 */
import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { useCallback, useEffect, useState } from "react";
import { useOrganizationSettings } from "#/organization/useOrganizationSettings";
import type { AppNavigation, RouteParams } from "#/routes/params";
import type { Language } from "#/services/records";
import { canConverse } from "#/hands_free/start/canConverse";
import type { HandsFreeRecognizerMode } from "#/state/HandsFreeRecognizerMode";
import {
  DEFAULT_HANDS_FREE_RECOGNIZER_MODE,
  resolveHandsFreeRecognizerMode,
} from "#/hands_free/handsFreeSettings";

interface Mode {
  selected: "takeTurns" | "handsFree";
  recognizerMode: HandsFreeRecognizerMode;
}
const takeTurns: Mode = {
  selected: "takeTurns",
  recognizerMode: DEFAULT_HANDS_FREE_RECOGNIZER_MODE,
};

/**
 * The mode of the tab. A route may request one; a request for hands-free waits in the route while that isn't
 * possible.
 */
export function useLiveTranslateMode(driver: Language, responder: Language | undefined) {
  const navigation = useNavigation<AppNavigation>();
  const { params } = useRoute<RouteProp<RouteParams, "LiveTranslate">>();
  const { handsFreeEnabled, allowLiveTranslate } = useOrganizationSettings();
  const canBeHandsFree = handsFreeEnabled && allowLiveTranslate && canConverse(driver, responder);
  const [mode, setMode] = useState(takeTurns);
  const wanted = params?.selectedMode;
  const wantedRecognizer = params?.handsFreeRecognizerMode;

  // While hands-free isn't possible its request counts as none, so it isn't cleared and takes
  // effect once this changes.
  const request = wanted === "handsFree" && !canBeHandsFree ? undefined : wanted;
  const [followed, setFollowed] = useState<typeof request>();
  // Setting state while rendering is allowed only under such a condition, which is false in the
  // next pass. When the effect has cleared the route, followed becomes undefined too, so the same
  // request is noticed when it comes again.
  if (request !== followed) {
    setFollowed(request);
    const recognizerMode = resolveHandsFreeRecognizerMode(wantedRecognizer);
    if (request) setMode({ selected: request, recognizerMode });
  }
  useEffect(() => {
    if (request)
      navigation.setParams({ selectedMode: undefined, handsFreeRecognizerMode: undefined });
  }, [request, navigation]);
  // The selection returned below is already takeTurns. Resetting the state as well keeps
  // hands-free from coming back by itself when it is possible again.
  if (mode.selected === "handsFree" && !canBeHandsFree) setMode(takeTurns);

  return {
    canBeHandsFree,
    selected: canBeHandsFree ? mode.selected : "takeTurns",
    recognizerMode: mode.recognizerMode,
    chooseTakeTurns: useCallback(() => setMode(takeTurns), []),
    chooseHandsFree: useCallback(() => setMode({ ...takeTurns, selected: "handsFree" }), []),
  } as const;
}
