import { useNavigation } from "@react-navigation/native";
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
import {
  selectAvailableOrganizations,
  selectCurrentOrganization,
} from "#/organization/accountSection";
import { isLookingForOrganizations } from "#/organization/fetchOrganizations";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { getStore } from "#/state/storeHandle";
import { useAppText } from "#/texts/appText";
import { forgetInterpreterAnswers, useInterpreterKnowledge } from "./interpreterAnswers";
import { useInterpreterServices } from "./useInterpreterServices";

/** Says that there are no interpreters only after a successful request, not after a failed one. */
export function NoInterpreterServices() {
  const organizationId = useAppSelector((state) => selectCurrentOrganization(state)?.id);
  const knowledge = useInterpreterKnowledge(organizationId);
  // The fetch ends with a change of the store, so watching the store is enough.
  const isLooking = useSyncExternalStore(getStore().subscribe, isLookingForOrganizations);
  const hasChoice = useAppSelector((state) => selectAvailableOrganizations(state).length > 0);
  const navigation = useNavigation<AppNavigation>();
  const { getInterpreterServices, getCustomInterpreterServiceTypes } = useInterpreterServices();
  const header = useAppText("interpreterService_emptyStateHeader");
  const description = useAppText("interpreterService_emptyStateDescription_v2");
  const whereFrom = useAppText("header_organizationSelector");
  const failure = useAppText("genericError_withTryAgain");
  const tryAgain = useAppText("tryAgain");

  if (knowledge === "asking" || (organizationId === undefined && isLooking))
    return <LoadingScreen />;
  if (organizationId === undefined && hasChoice) {
    return (
      <Message picture={<TalkPicture width={270} height={180} />}>
        <CallToActionButton
          text={whereFrom}
          onPress={() => navigation.navigate(Routes.OrganizationSelector)}
        />
      </Message>
    );
  }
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
  description?: string;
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
      {description !== undefined && (
        <AppTextSecondary
          fontSizeMultiplier={fontSizeMultiplier}
          style={[styles.centred, styles.pale]}
        >
          {description}
        </AppTextSecondary>
      )}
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
