import type { ReactNode } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { AppTextSecondary, SubScreenHeaderText } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";

interface MessageScreenProps {
  /** Left out where it would hide the message: on a phone that lies on its side. */
  picture: ReactNode;
  title?: string;
  message: string;
  /** Read out at once by screen readers. */
  isAlert?: boolean;
  /** Buttons. */
  children?: ReactNode;
}

/** A screen with a single message and its buttons. */
export function MessageScreen({ picture, title, message, isAlert, children }: MessageScreenProps) {
  const { isLowScreen } = useMediaQueries();
  const words = (
    <>
      {isLowScreen ? null : picture}
      {title !== undefined && (
        <SubScreenHeaderText big style={styles.centred}>
          {title}
        </SubScreenHeaderText>
      )}
      <AppTextSecondary style={[styles.centred, styles.message]}>{message}</AppTextSecondary>
    </>
  );
  return (
    <ScrollView style={styles.page} contentContainerStyle={styles.content}>
      {isAlert ? (
        <Announced
          text={[title, message].filter(Boolean).join(". ")}
          isUrgent
          style={styles.column}
        >
          {words}
        </Announced>
      ) : (
        <View style={styles.column}>{words}</View>
      )}
      {children !== undefined && <View style={styles.buttons}>{children}</View>}
    </ScrollView>
  );
}

const { gutter, spacing } = designSystemSizes.layout;

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: atomColors.N10White },
  content: {
    flexGrow: 1,
    alignItems: "center",
    justifyContent: "center",
    gap: 28,
    paddingHorizontal: gutter,
    paddingVertical: 32,
  },
  column: { alignItems: "center", gap: spacing, maxWidth: 440 },
  centred: { textAlign: "center" },
  message: { color: atomColors.N70DavysGray },
  buttons: { width: "100%", maxWidth: 320, gap: spacing },
});
