import { memo, type ReactElement, useCallback, useRef } from "react";
import { FlatList, type ListRenderItemInfo, StyleSheet, View } from "react-native";
import { designSystemSizes, pageColumn } from "#/design/tokens/sizes";
import { useWatched } from "#/state/Watched";
import { ConversationBubble } from "../bubble/ConversationBubble";
import type { ConversationControls, ShownTurn } from "../conversationState";

interface ConversationTurnsProps {
  conversation: ConversationControls;
  /** While nothing has been said. */
  whenEmpty: ReactElement | null;
}

/** All that was said, the newest words in view. Only the bubbles near them are drawn. */
export function ConversationTurns({ conversation, whenEmpty }: ConversationTurnsProps) {
  const turns = useWatched(conversation.state, (state) => state.turns);
  const list = useRef<FlatList<ShownTurn>>(null);
  const heights = useRef({ all: 0, seen: 0 });
  const showEnd = () => {
    const { all, seen } = heights.current;
    list.current?.scrollToOffset({ offset: Math.max(0, all - seen), animated: false });
  };
  const draw = useCallback(
    ({ item }: ListRenderItemInfo<ShownTurn>) => <Turn turn={item} conversation={conversation} />,
    [conversation],
  );
  return (
    <FlatList
      ref={list}
      data={turns}
      keyExtractor={getId}
      renderItem={draw}
      ListEmptyComponent={whenEmpty}
      ItemSeparatorComponent={Gap}
      showsVerticalScrollIndicator={false}
      windowSize={7}
      style={styles.list}
      contentContainerStyle={styles.content}
      onLayout={({ nativeEvent }) => {
        heights.current.seen = nativeEvent.layout.height;
        showEnd();
      }}
      onContentSizeChange={(_, height) => {
        const isLonger = height > heights.current.all;
        heights.current.all = height;
        // Whoever throws out an old bubble stays where it was.
        if (isLonger) showEnd();
      }}
    />
  );
}

const getId = ({ id }: ShownTurn) => id;
const Gap = () => <View style={styles.gap} />;

interface TurnProps {
  turn: ShownTurn;
  conversation: ConversationControls;
}

const Turn = memo(({ turn, conversation }: TurnProps) => {
  const { id } = turn;
  const { state } = conversation;
  const status = useWatched(state, ({ playback }) =>
    playback?.turnId === id ? playback.status : "idle",
  );
  const leavingId = useWatched(state, ({ discardingTurnId }) => discardingTurnId);
  const isStopping = useWatched(state, ({ activity }) => activity === "stopping");
  return (
    <ConversationBubble
      turn={turn}
      playbackStatus={status}
      isLeaving={leavingId === id}
      isLocked={leavingId !== undefined}
      isVoiceLocked={isStopping}
      onDiscard={() => void conversation.discard(id)}
      onReplay={() => void conversation.replay(id)}
      onRetry={() => void conversation.retryTranslation(id)}
    />
  );
});

const styles = StyleSheet.create({
  list: { flex: 1 },
  content: {
    ...pageColumn,
    flexGrow: 1,
    justifyContent: "flex-end",
    paddingTop: 12,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  gap: { height: 12 },
});
