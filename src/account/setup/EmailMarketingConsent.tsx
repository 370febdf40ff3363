/*
 * Shows the welcome page with two answers to the question about marketing mails. Either button
 * goes through decide, which asks for push permission, sends the answer to the backend and hands
 * over to onCompleted only once the answer was accepted. If it wasn't, an error appears together
 * with a third button that goes on without a saved answer. One useOneAtATime guard covers both
 * answers, and its busy flag drives the state of all the buttons.
 */
import { useEffect, useState } from "react";
import { ScrollView, StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { ErrorText } from "#/design/page/ErrorText";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { HeaderWrapper } from "#/design/headers/HeaderWrapper";
import { MailPicture } from "#/design/pictures/MailPicture";
import { AppTextBoldSecondary, AppTextHeaderBold, AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes, headerVariables } from "#/design/tokens/sizes";
import { page } from "#/platform/page";
import { usePushPermission } from "#/services/PushPermission";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppText } from "#/texts/appText";
import { sendMarketingConsent } from "./marketingConsent";

interface EmailMarketingConsentProps {
  /**
   * Awaited inside the guarded run, so the buttons stay busy until it has settled.
   */
  onCompleted: () => Promise<void>;
  /** Goes on without an answer if it can't be saved. */
  onLater: () => void;
}

/** Greets a new user and asks for consent to marketing mails. */
export function EmailMarketingConsent({ onCompleted, onLater }: EmailMarketingConsentProps) {
  const { requestPushPermission } = usePushPermission();
  const { bottom } = useSafeAreaInsets();
  const { width, height } = useMediaQueries();
  const { run, busy } = useOneAtATime();
  // Tells which of the two buttons was pressed: that one shows the loading state while the other
  // is disabled. It has a meaning only while busy is true.
  const [isConsenting, setIsConsenting] = useState(false);
  const [hasFailed, setHasFailed] = useState(false);
  const consent = useAppText("register_emailMarketingConsentButtonText", {
    useDefaultLanguageFallback: false,
  });

  // Read up here because its button is drawn only after a failure, and a hook must not be called
  // conditionally. The texts read within the JSX below are in places that are drawn every time.
  const goOn = useAppText("continue");

  useEffect(() => page.focusNewScreen(), []);

  // Both answers take the same path, as a refusal has to be saved as well.
  const decide = (isGranted: boolean) =>
    run(async () => {
      setIsConsenting(isGranted);
      // The result isn't used: the answer about mails is sent whatever the user decides about push
      // messages.
      await requestPushPermission();
      // Cleared only now, so an earlier error and its button to go on stay visible during the
      // permission request.
      setHasFailed(false);
      // Stops before the log entry and onCompleted, so neither happens for an answer the backend
      // hasn't accepted. The user can press again or go on with onLater.
      if (!(await sendMarketingConsent(isGranted))) {
        setHasFailed(true);
        return;
      }
      amplitudeLogger.logAccountSetupMarketingConsent(isGranted);
      await onCompleted();
    });

  // The picture is a square that fits the width between the gutters, takes at most a third of the
  // height and never exceeds 300. With a gutter of 16, a window of 390 by 844 gives min(358,
  // 281.3, 300), so about 281.
  const side = Math.min(width - 2 * gutter, height / 3, 300);
  return (
    <View style={styles.page}>
      <HeaderWrapper>
        <View style={{ height: headerVariables.defaultHeight }} />
      </HeaderWrapper>
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottom + 24 }]}>
        <AppTextHeaderBold
          role="heading"
          fontSizeMultiplier={1.65}
          minimumFontScale={0.35}
          style={styles.centred}
        >
          {useAppText("accountCreated")}
        </AppTextHeaderBold>
        <View style={[styles.picture, { width: side, height: side }]}>
          <MailPicture width={side} height={side} />
        </View>
        <View style={styles.question}>
          <AppTextBoldSecondary fontSizeMultiplier={1.26} style={styles.centred}>
            {useAppText("register_emailMarketingConsentSubHeader")}
          </AppTextBoldSecondary>
          <AppTextSecondary style={styles.centred}>
            {useAppText("register_emailMarketingConsentDescription")}
          </AppTextSecondary>
        </View>
        <View style={styles.buttons}>
          <CallToActionButton
            text={consent}
            loading={busy && isConsenting}
            disabled={busy && !isConsenting}
            onPress={() => decide(true)}
          />
          <CallToActionButton
            text={useAppText("notNow")}
            buttonVariation="secondary"
            loading={busy && !isConsenting}
            disabled={busy && isConsenting}
            onPress={() => decide(false)}
          />
          <ErrorText messageKey={hasFailed ? "clinicUnknownError" : undefined} />
          {hasFailed && (
            <TextButton text={goOn} buttonVariation="secondary" disabled={busy} onPress={onLater} />
          )}
        </View>
      </ScrollView>
    </View>
  );
}

/**
 * Declared below the component that uses it, which works because gutter is read only on rendering,
 * after the whole module has been evaluated. The styles below need it at once, so it must stay
 * above them.
 */
const { gutter, spacing } = designSystemSizes.layout;

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: atomColors.N10White },
  content: {
    flexGrow: 1,
    alignItems: "center",
    justifyContent: "space-evenly",
    gap: spacing,
    paddingHorizontal: gutter,
  },
  centred: { textAlign: "center" },
  picture: { flexShrink: 1 },
  question: { gap: spacing, maxWidth: 500 },
  buttons: { width: "100%", maxWidth: 400, gap: spacing },
});
