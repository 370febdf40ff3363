/*
 * Puts a thank-you message in the app's popup and reports when it is gone. The button only
 * dispatches `closePopup`; the report comes from the unmounting of the content, so closing it by
 * other means counts as well.
 */
import { useEffect, useEffectEvent } from "react";
import { StyleSheet, View } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { closePopup, openPopup } from "#/design/overlays/popupSection";
import { DonePicture } from "#/design/pictures/DonePicture";
import { AppTextBoldSecondary } from "#/design/text/AppText";
import { getStore } from "#/state/storeHandle";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";

/** Shows a popup with thanks. `onGone` is called once it has closed, in whichever way. */
export function thankFor(textKey: AppTextKey, onGone: () => void): void {
  getStore().dispatch(openPopup({ content: <Thanks textKey={textKey} onGone={onGone} /> }));
}

function Thanks({ textKey, onGone }: { textKey: AppTextKey; onGone: () => void }) {
  // Gives access to the latest `onGone`, so the effect can leave it out of its dependencies.
  const tellGone = useEffectEvent(onGone);
  // With an empty dependency list the cleanup waits for the unmount. If it depended on `onGone`, a
  // new function would trigger the report while the popup is still open.
  useEffect(() => () => tellGone(), []);
  return (
    <View style={styles.box}>
      <DonePicture width={180} height={150} />
      <AppTextBoldSecondary style={styles.text}>{useAppText(textKey)}</AppTextBoldSecondary>
      <CallToActionButton
        text={useAppText("done")}
        pressableStyle={styles.button}
        onPress={() => getStore().dispatch(closePopup())}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  box: { alignItems: "center", gap: 20 },
  text: { textAlign: "center" },
  button: { minWidth: 220 },
});
