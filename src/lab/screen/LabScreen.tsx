/*
 * Puts the lab together: the surroundings feed the desk, and both feed one situation that is
 * spread into the header, the conversation, the sides and the composer. These parts therefore act
 * on the same desk and needn't know each other. The panel for choosing the service mode lies over
 * them, and while it is open the column behind it is inert. On a low screen the conversation and
 * the controls stand side by side instead of one above the other.
 */
import { useRef, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { useInert } from "#/design/overlays/inert";
import { AppKeyboardAvoidingView } from "#/design/page/AppKeyboardAvoidingView";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";
import type { LanguageSide } from "#/offline/contract/labSettings";
import { keyboard } from "#/platform/keyboard";
import { selectLinguisticLabShowResourceUsage } from "#/state/settingsSection";
import { useAppSelector } from "#/state/storeAccess";
import { Composer } from "./composer/Composer";
import { ErrorLine } from "./ErrorLine";
import { LabConversation } from "./LabConversation";
import { LabHeader } from "./header/LabHeader";
import { ServiceModePanel } from "./header/ServiceModePanel";
import { LabResourceUsageIndicator } from "./LabResourceUsageIndicator";
import { useLabSituation } from "./labSituation";
import { ModelLoadingIndicators } from "./models/ModelLoadingIndicators";
import { Sides } from "./sides/Sides";
import { useSurroundings } from "./surroundings";
import { useLabDesk } from "./useLabDesk";

interface LabScreenProps {
  isAllowed: boolean;
  languagePair: readonly [LanguageSide, LanguageSide];
}

/** A conversation or a dictation, spoken or typed, online or on the device. */
export function LabScreen({ isAllowed, languagePair }: LabScreenProps) {
  const surroundings = useSurroundings(languagePair);
  const desk = useLabDesk(surroundings);
  const situation = useLabSituation(desk, isAllowed, surroundings);
  const [isChoosingMode, setIsChoosingMode] = useState(false);
  // The panel is a sibling of this view, not a child, or it would become inert along with it.
  const behind = useRef<View>(null);
  useInert(behind, isChoosingMode);
  const showsUsage = useAppSelector(selectLinguisticLabShowResourceUsage);
  const { isLowScreen } = useMediaQueries();

  // Stopping also drops an availability check that is still under way, so a start that was waiting
  // for it doesn't begin behind the panel.
  const chooseMode = () => {
    keyboard.dismiss();
    void desk.stop();
    setIsChoosingMode(true);
  };

  // A touch on the page puts the keyboard away. The text field keeps its own touches from getting
  // here, or it would lose the keyboard when tapped.
  return (
    <AppKeyboardAvoidingView keyboardVerticalOffset={0}>
      <View style={styles.page} onTouchStart={keyboard.dismiss}>
        <View ref={behind} style={styles.column}>
          <LabHeader {...situation} onChooseMode={chooseMode} />
          <ErrorLine lab={desk.lab} />
          <View style={[styles.body, isLowScreen && styles.sideBySide]}>
            <LabConversation {...situation} />
            <View style={[styles.foot, isLowScreen && styles.beside]}>
              <ScrollView
                style={styles.above}
                contentContainerStyle={styles.controls}
                keyboardShouldPersistTaps="always"
              >
                <Sides {...situation} />
                <ModelLoadingIndicators {...situation} />
                {showsUsage && <LabResourceUsageIndicator />}
              </ScrollView>
              {/* Whatever else there is to tell: what starts, sends and ends stays in view. */}
              <Composer {...situation} />
            </View>
          </View>
        </View>
        {isChoosingMode && (
          <ServiceModePanel {...situation} onClose={() => setIsChoosingMode(false)} />
        )}
      </View>
    </AppKeyboardAvoidingView>
  );
}

const { gutter } = designSystemSizes.layout;
/**
 * In a body 800 high, the foot takes at most 600 and leaves 200 for the conversation. Within the
 * foot the scrolling part is the one that shrinks, so the composer keeps its height. The style for
 * side by side comes later in the list and thereby replaces the limit of 75% with the full height
 * and half the width.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  column: { flex: 1, width: "100%", maxWidth: 840, alignSelf: "center" },
  body: { flex: 1 },
  sideBySide: { flexDirection: "row" },
  // Large letters would leave no room for what was said.
  foot: {
    flexGrow: 0,
    flexShrink: 0,
    maxHeight: "75%",
    gap: 12,
    paddingTop: 8,
    paddingBottom: 12,
    paddingHorizontal: gutter,
  },
  above: { flexGrow: 0, flexShrink: 1 },
  beside: { width: "50%", maxHeight: "100%", alignSelf: "flex-end" },
  controls: { gap: 12 },
});
