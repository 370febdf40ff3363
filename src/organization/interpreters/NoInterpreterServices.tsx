import { useSyncExternalStore } from "react";
import { StyleSheet, View } from "react-native";
import { useAppSelector } from "#/core/state/storeAccess";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { useAppText } from "#/texts/appText";
import { hasInterpreterAnswers, onInterpreterAnswer } from "./interpreterAnswers";

/** Says that there are none, once the backend has been asked: whoever needs an interpreter now must be able to rely on it. */
export function NoInterpreterServices() {
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  const isKnown = useSyncExternalStore(onInterpreterAnswer, () =>
    hasInterpreterAnswers(organizationId),
  );
  const fontSizeMultiplier = 19 / (useMediaQueries().isTablet ? 18 : 15);
  const header = useAppText("interpreterService_emptyStateHeader");
  const description = useAppText("interpreterService_emptyStateDescription_v2");
  if (!isKnown) return <LoadingScreen />;
  return (
    <View style={styles.empty}>
      <TalkPicture width={270} height={180} />
      <AppTextBoldSecondary fontSizeMultiplier={fontSizeMultiplier} style={styles.centred}>
        {header}
      </AppTextBoldSecondary>
      <AppTextSecondary
        fontSizeMultiplier={fontSizeMultiplier}
        style={[styles.centred, styles.pale]}
      >
        {description}
      </AppTextSecondary>
    </View>
  );
}

const styles = StyleSheet.create({
  empty: { flexGrow: 1, alignItems: "center", justifyContent: "center", gap: 12 },
  centred: { textAlign: "center", maxWidth: 480 },
  pale: { color: atomColors.N70DavysGray },
});
