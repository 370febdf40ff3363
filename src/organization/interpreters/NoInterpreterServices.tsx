import { useSyncExternalStore, type ReactNode } from "react";
import { StyleSheet, View } from "react-native";
import { useAppSelector } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { TalkPicture } from "#/design/pictures/TalkPicture";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { useAppText } from "#/texts/appText";
import {
  forgetInterpreterAnswers,
  getInterpreterKnowledge,
  onInterpreterAnswer,
} from "./interpreterAnswers";
import { useInterpreterServices } from "./useInterpreterServices";

/** Says that there are none only when the backend has said so: whoever needs an interpreter now must be able to rely on it. */
export function NoInterpreterServices() {
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  const knowledge = useSyncExternalStore(onInterpreterAnswer, () =>
    getInterpreterKnowledge(organizationId),
  );
  const { getInterpreterServices, getCustomInterpreterServiceTypes } = useInterpreterServices();
  const header = useAppText("interpreterService_emptyStateHeader");
  const description = useAppText("interpreterService_emptyStateDescription_v2");
  const failure = useAppText("genericError_withTryAgain");
  const tryAgain = useAppText("tryAgain");

  if (knowledge === "asking") return <LoadingScreen />;
  if (knowledge === "known" || organizationId === undefined) {
    return (
      <Message
        picture={<TalkPicture width={270} height={180} />}
        header={header}
        description={description}
      />
    );
  }
  const askAgain = () => {
    forgetInterpreterAnswers();
    getInterpreterServices(organizationId);
    getCustomInterpreterServiceTypes(organizationId);
  };
  return (
    <Message picture={<OfflinePicture />} description={failure}>
      <CallToActionButton text={tryAgain} onPress={askAgain} />
    </Message>
  );
}

interface MessageProps {
  picture: ReactNode;
  header?: string;
  description: string;
  children?: ReactNode;
}

function Message({ picture, header, description, children }: MessageProps) {
  const fontSizeMultiplier = 19 / (useMediaQueries().isTablet ? 18 : 15);
  return (
    <View style={styles.message}>
      {picture}
      {header !== undefined && (
        <AppTextBoldSecondary fontSizeMultiplier={fontSizeMultiplier} style={styles.centred}>
          {header}
        </AppTextBoldSecondary>
      )}
      <AppTextSecondary
        fontSizeMultiplier={fontSizeMultiplier}
        style={[styles.centred, styles.pale]}
      >
        {description}
      </AppTextSecondary>
      {children !== undefined && <View style={styles.button}>{children}</View>}
    </View>
  );
}

const styles = StyleSheet.create({
  message: { flexGrow: 1, alignItems: "center", justifyContent: "center", gap: 12 },
  centred: { textAlign: "center", maxWidth: 480 },
  pale: { color: atomColors.N70DavysGray },
  button: { width: "100%", maxWidth: 320, marginTop: 16 },
});
