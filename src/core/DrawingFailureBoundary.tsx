import { Component, type ReactNode } from "react";
import { Pressable, StyleSheet, Text } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { splashScreen } from "#/platform/splashScreen";
import { textNow } from "#/texts/eventTexts";
import { reportDrawingFailure } from "./failureReports";

/**
 * Shows a message instead of a white page when drawing fails. It uses few shared pieces, since one may be the cause.
 */
export class DrawingFailureBoundary extends Component<
  { children: ReactNode },
  { hasFailed: boolean }
> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidCatch(error: unknown) {
    splashScreen.hide();
    reportDrawingFailure(error);
  }

  private readonly tryAgain = () => this.setState({ hasFailed: false });

  override render() {
    if (!this.state.hasFailed) return this.props.children;
    const failure = textNow("premiumBuyFailure");
    return (
      <Announced text={failure} isUrgent style={styles.page}>
        <Text style={styles.message}>{failure}</Text>
        <Pressable style={styles.button} role="button" onPress={this.tryAgain}>
          <Text style={styles.buttonText}>{textNow("tryAgain")}</Text>
        </Pressable>
      </Announced>
    );
  }
}

const font = { fontFamily: atomTypography.fontFamily, fontSize: 18, lineHeight: 26 };

const styles = StyleSheet.create({
  page: {
    flex: 1,
    alignItems: "center",
    justifyContent: "center",
    gap: 24,
    padding: 32,
    backgroundColor: atomColors.N10White,
  },
  message: { ...font, maxWidth: 420, textAlign: "center", color: atomColors.N80Jet },
  button: {
    minHeight: 48,
    justifyContent: "center",
    paddingHorizontal: 32,
    borderRadius: 24,
    backgroundColor: atomColors.T80LMRTealDark,
  },
  buttonText: { ...font, fontWeight: atomTypography.weight.heavy800, color: atomColors.N10White },
});
