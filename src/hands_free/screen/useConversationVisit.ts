import { useFocusEffect, useNavigation } from "@react-navigation/native";
import { useCallback, useEffect } from "react";
import type { StackHeaderOptions } from "#/design/headers/StackHeaderOptions";
import { takePressedStart } from "../start/pressedStart";
import { resolveHandsFreeRecognizerMode } from "../handsFreeSettings";
import { takeTypedTurn } from "#/live_translate/turns/takeTypedTurn";
import type { AppNavigation, HandsFreeRouteParams } from "#/routes/params";
import { useWatched } from "#/platform/Watched";
import type { ConversationControls } from "../conversationState";

/**
 * Connects a conversation to its screen: starts it or adds a typed turn when the screen opens, and ends it when the
 * screen is left.
 */
export function useConversationVisit(
  conversation: ConversationControls,
  { cycleId, recognizerMode }: HandsFreeRouteParams,
): void {
  const navigation = useNavigation<AppNavigation>();
  const mode = resolveHandsFreeRecognizerMode(recognizerMode);
  useEffect(() => conversation.open({ recognizerMode: mode }), [conversation, mode]);
  useFocusEffect(useCallback(() => () => void conversation.leave("screen_blur"), [conversation]));
  useFocusEffect(
    useCallback(() => {
      const typed = takeTypedTurn(cycleId);
      if (typed) void conversation.submitText(typed.text, typed.speaker);
      else if (takePressedStart(cycleId)) void conversation.start();
    }, [conversation, cycleId]),
  );

  useEffect(() => {
    const header: StackHeaderOptions = {
      onBeforeDonePress: async () => conversation.finish(),
    };
    navigation.setOptions(header);
  }, [conversation, navigation]);
  const hasSpoken = useWatched(conversation.state, (now) => now.hasSpoken);
  useEffect(() => {
    if (hasSpoken) navigation.setParams({ hasPlayedTranslationForReviewPrompt: true });
  }, [hasSpoken, navigation]);
}
