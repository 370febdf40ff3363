import { memo, type ReactElement, useCallback, useState } from "react";
import type { CellRendererProps, ListRenderItemInfo } from "react-native";
import Animated, { LinearTransition } from "react-native-reanimated";
import { watchDoublePresses } from "#/design/buttons/doublePress";
import { ConversationList } from "#/live_translate/look/ConversationList";
import { useWatched } from "#/platform/Watched";
import { HandsFreeConversationBubble } from "../bubble/HandsFreeConversationBubble";
import type { ConversationControls, ShownTurn } from "../conversationState";

interface ConversationTurnsProps {
  conversation: ConversationControls;
  /** Shown while there are no turns. */
  whenEmpty: ReactElement | null;
}

/** The turns of the conversation. */
export function ConversationTurns({ conversation, whenEmpty }: ConversationTurnsProps) {
  const turns = useWatched(conversation.state, (state) => state.turns);
  // After a discard another bubble may lie under the finger, and a double press would discard that as well.
  const [isDoublePress] = useState(watchDoublePresses);
  const draw = useCallback(
    ({ item }: ListRenderItemInfo<ShownTurn>) => (
      <Turn turn={item} conversation={conversation} isDoublePress={isDoublePress} />
    ),
    [conversation, isDoublePress],
  );
  return (
    <ConversationList
      data={turns}
      keyExtractor={getId}
      renderItem={draw}
      CellRendererComponent={Place}
      ListEmptyComponent={whenEmpty}
    />
  );
}

const glide = LinearTransition.springify(200).dampingRatio(0.9);

/** A finished bubble glides to a new place. One that still grows moves at once. */
function Place({ item, children, ...cell }: CellRendererProps<ShownTurn>) {
  const { style, onLayout, onFocusCapture } = cell;
  return (
    <Animated.View
      {...{ style, onLayout, onFocusCapture }}
      layout={item.bubbleState === "preview" ? undefined : glide}
    >
      {children}
    </Animated.View>
  );
}

const getId = ({ id }: ShownTurn) => id;

interface TurnProps {
  turn: ShownTurn;
  conversation: ConversationControls;
  isDoublePress: () => boolean;
}

const Turn = memo(({ turn, conversation, isDoublePress }: TurnProps) => {
  const { id } = turn;
  const { state } = conversation;
  const status = useWatched(state, ({ playback }) =>
    playback?.turnId === id ? playback.status : "idle",
  );
  const leavingId = useWatched(state, ({ discardingTurnId }) => discardingTurnId);
  const isStopping = useWatched(state, ({ activity }) => activity === "stopping");
  return (
    <HandsFreeConversationBubble
      turn={turn}
      playbackStatus={status}
      isLeaving={leavingId === id}
      isLocked={leavingId !== undefined}
      isVoiceLocked={isStopping}
      onDiscard={() => {
        if (!isDoublePress()) void conversation.discard(id);
      }}
      onReplay={() => void conversation.replay(id)}
      onRetry={() => void conversation.retryTranslation(id)}
    />
  );
});
