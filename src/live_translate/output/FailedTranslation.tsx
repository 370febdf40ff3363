import { useEffect, useEffectEvent, useSyncExternalStore } from "react";
import { StyleSheet } from "react-native";
import { Announced } from "#/design/announcements/Announced";
import { TextButton } from "#/design/buttons/TextButton";
import { AppTextSecondary } from "#/design/text/AppText";
import { network } from "#/platform/network";
import { whenNetworkReturns } from "#/platform/network/whenNetworkReturns";
import { useAppText } from "#/texts/appText";
import { useOwnText } from "#/texts/ownTexts";

interface FailedTranslationProps {
  /** False if there is no machine translation between the two languages. */
  canTryAgain: boolean;
  /** The text may be only half a sentence, so it is translated only on request. */
  isBrokenOff?: boolean;
  onTryAgain: () => void;
}

const isOffline = () => network.current().isInternetReachable === false;

/** Explains why there is no translation, and offers another try. Retries by itself once the network is back. */
export function FailedTranslation({
  canTryAgain,
  isBrokenOff = false,
  onTryAgain,
}: FailedTranslationProps) {
  const offline = useAppText("networkError");
  const failed = useAppText("liveTranslate_machineTranslationFailed");
  const missing = useAppText("liveTranslate_missingLanguagePopupBody");
  const tryAgain = useAppText("tryAgain");
  const brokenOff = useOwnText("brokenOff");
  const translateIt = useOwnText("translate");
  const isNetworkMissing = useSyncExternalStore(network.subscribe, isOffline);
  const translate = useEffectEvent(onTryAgain);
  const triesByItself = canTryAgain && !isBrokenOff;
  useEffect(() => void network.refresh(), []);
  useEffect(
    () => (triesByItself ? whenNetworkReturns(() => translate()) : undefined),
    [triesByItself],
  );
  const reason = isNetworkMissing ? offline : failed;
  const told = isBrokenOff ? brokenOff : canTryAgain ? reason : missing;
  return (
    <Announced text={told} isUrgent style={styles.message}>
      <AppTextSecondary fontSizeMultiplier={17 / 15} style={styles.text}>
        {told}
      </AppTextSecondary>
      {canTryAgain ? (
        <TextButton text={isBrokenOff ? translateIt : tryAgain} onPress={onTryAgain} />
      ) : null}
    </Announced>
  );
}

const styles = StyleSheet.create({
  message: { alignItems: "center" },
  text: { textAlign: "center" },
});
