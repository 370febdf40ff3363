import { type RouteProp, useNavigation, useRoute } from "@react-navigation/native";
import { StyleSheet, View } from "react-native";
import Animated from "react-native-reanimated";
import { ActivityIndicator } from "#/design/buttons/ActivityIndicator";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";
import type { Side } from "#/live_translate/buttons/useSides";
import { openLanguagePicker } from "#/live_translate/cycles/languagePickers";
import { HandsFreeBoxes } from "../start/HandsFreeBoxes";
import { HandsFreeFoot } from "../controls/HandsFreeFoot";
import { TalkInvitation } from "../start/TalkInvitation";
import { typeInConversation } from "../start/typeInConversation";
import type { AppNavigation, RouteParams } from "#/routes/params";
import { SessionLogStatusBanner } from "#/session_log/SessionLogStatusBanner";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import { useWatched } from "#/platform/Watched";
import { handsFreeConversation as conversation } from "../handsFreeConversation";
import { Appearing } from "./Appearing";
import { ConversationButton } from "./ConversationButton";
import { ConversationTurns } from "./ConversationTurns";
import { MissedAnswer } from "./MissedAnswer";
import { Readiness } from "./Readiness";
import { useBottomSpace } from "./useBottomSpace";
import { useConversationVisit } from "./useConversationVisit";

/** The screen of a hands-free conversation. */
export function HandsFreeOutputMode() {
  const { params = {} } = useRoute<RouteProp<RouteParams, "LiveTranslateHandsFreeOutput">>();
  const navigation = useNavigation<AppNavigation>();
  const { isLowScreen } = useMediaQueries();
  const bottomSpace = useBottomSpace();
  useConversationVisit(conversation, params);
  const isActive = useWatched(conversation.state, (now) => now.isActive);
  const hasTurns = useWatched(conversation.state, ({ turns }) => turns.length > 0);
  const isListening = useWatched(conversation.state, ({ activity }) => activity === "listening");

  // Doesn't wait for the conversation to end: the next screen opens at once.
  const type = (side: Side) => {
    void conversation.leave("manual_input_navigation");
    typeInConversation(navigation, side, params);
  };
  const pickLanguage = (role: LiveTranslateRole) => {
    const isDriver = role === LiveTranslateRole.Driver;
    void conversation.leave(isDriver ? "source_selector" : "target_selector");
    openLanguagePicker(navigation, role);
  };

  return (
    <Animated.View style={[styles.page, isLowScreen && styles.sideBySide, bottomSpace]}>
      <View
        style={[
          styles.conversation,
          !isLowScreen && hasTurns && styles.inView,
          isLowScreen && styles.toTheEdge,
        ]}
      >
        <View style={styles.banner}>
          <SessionLogStatusBanner />
        </View>
        <ConversationTurns
          conversation={conversation}
          whenEmpty={isListening ? <Readiness /> : isActive ? <Starting /> : <TalkInvitation />}
        />
      </View>
      <View style={isLowScreen ? styles.beside : styles.below}>
        <HandsFreeFoot button={<ConversationButton conversation={conversation} />}>
          <MissedAnswer conversation={conversation} />
          {isActive ? null : (
            <Appearing ms={120} rise={14}>
              <HandsFreeBoxes onType={type} onPickLanguage={pickLanguage} />
            </Appearing>
          )}
        </HandsFreeFoot>
      </View>
    </Animated.View>
  );
}

/** The microphone isn't open yet. */
const Starting = () => (
  <View style={styles.starting}>
    <ActivityIndicator size="large" />
  </View>
);

const styles = StyleSheet.create({
  page: { flex: 1 },
  sideBySide: { flexDirection: "row" },
  banner: { paddingHorizontal: designSystemSizes.layout.gutter },
  conversation: { flex: 1 },
  starting: { flexGrow: 1, justifyContent: "center" },
  // Keeps room for the conversation, however large the text below is.
  inView: { minHeight: "40%" },
  // In landscape there is nothing below it.
  toTheEdge: { paddingBottom: 12 },
  below: { flexShrink: 1 },
  beside: { width: "45%", justifyContent: "center" },
});
