import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useAppText } from "#/texts/appText";
import { HANDS_FREE_BUTTON_SIZE } from "./HandsFreeButton";
import { useLiveTranslateAutoplayPreference } from "./autoplayPreferences";
import { HandsFreeAutoplayButton } from "./HandsFreeAutoplayButton";
import { HandsFreeSessionControls } from "./HandsFreeSessionControls";

interface HandsFreeFootProps {
  /** Starts or stops the conversation. */
  button: ReactNode;
  /** Shown above the buttons. */
  children?: ReactNode;
}

export const useHandsFreeButtonSize = (): number =>
  HANDS_FREE_BUTTON_SIZE * 1.1 * (useMediaQueries().isTablet ? 1.3 : 1);

/** The buttons below a hands-free conversation, in the same place before, during and after it. */
export function HandsFreeFoot({ button, children }: HandsFreeFootProps) {
  const autoplay = useLiveTranslateAutoplayPreference();
  return (
    <View style={styles.foot}>
      {children ? (
        // Scrolls by itself, so that the buttons stay in view.
        <ScrollView style={styles.above}>{children}</ScrollView>
      ) : null}
      <HandsFreeSessionControls
        autoplayControl={
          <HandsFreeAutoplayButton
            accessibilityLabel={useAppText("settings_autoplayAudio")}
            autoplayEnabled={autoplay.autoplayLiveTranslate}
            isUpdatePending={autoplay.isLiveTranslateAutoplayUpdatePending}
            onToggle={(isOn) => void autoplay.toggleLiveTranslateAutoplay(isOn)}
            buttonSize={useHandsFreeButtonSize()}
          />
        }
        sessionControl={button}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  foot: { flexShrink: 1, gap: 20, paddingTop: 12, paddingBottom: 20 },
  above: { flexGrow: 0, flexShrink: 1 },
});
