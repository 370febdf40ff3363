/*
 * Shows the last step of the deletion, where a press on the button opens a popup and the request
 * goes out once that popup is accepted. The verified code arrives as a prop and is handed to
 * useDeleteAccount, which sends it and reports progress and errors. If the error concerns the
 * code, a line appears that mails a new one, and onNewCode then lets the parent go back to
 * entering it.
 */
import { StyleSheet, View } from "react-native";
import { ErrorText } from "#/design/page/ErrorText";
import { OwnAddress } from "#/account/codes/OwnAddress";
import { ResendLine } from "#/account/codes/ResendLine";
import { useMailCode } from "#/account/codes/useMailCode";
import { useAppDispatch } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { openPopup } from "#/design/overlays/popupSection";
import {
  AppTextBoldSecondary,
  AppTextHeaderBold,
  AppTextSecondary,
  SubScreenHeaderText,
} from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { openInAppBrowser } from "#/platform/links";
import { extractAppTextElements, useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";
import { useDeleteAccount } from "./useDeleteAccount";

interface ConfirmDeleteAccountProps {
  email: string;
  verificationCode: string;
  /** For a code that expired before the user confirmed. */
  onNewCode: () => void;
}

export function ConfirmDeleteAccount(props: ConfirmDeleteAccountProps) {
  const dispatch = useAppDispatch();
  const { deleteAccount, isDeleting, errorKey } = useDeleteAccount(props.verificationCode);
  // Has a busy state and an error of its own, so mailing a new code doesn't make the delete button
  // show progress.
  const newCode = useMailCode("DeleteAccount", props.onNewCode);
  const title = useAppText("accountSettings_deleteAccount");
  const deleteText = useAppText("delete");

  // The press itself sends nothing: deletion can't be undone, so it waits for the popup's accept
  // button.
  const ask = () =>
    dispatch(
      openPopup({
        closeButton: true,
        acceptButton: true,
        acceptButtonText: deleteText,
        acceptButtonTextColor: atomColors.R80LmrRedDark,
        // The promise can be dropped because deleteAccount puts a refusal into errorKey, and a
        // second accept during the request returns at once.
        onAccept: () => void deleteAccount(),
        content: <PermanentWarning />,
      }),
    );

  // A failed mail request takes the place of the deletion's error in the text. The resend line
  // depends on the deletion's error alone, so it stays visible and the user can try again.
  return (
    <>
      <SubScreenHeaderText big>{title}</SubScreenHeaderText>
      <Description />
      <OwnAddress email={props.email} />
      <CallToActionButton
        text={title}
        buttonVariation="secondary"
        colorProfile="destructive"
        loading={isDeleting}
        onPress={ask}
      />
      <ErrorText messageKey={newCode.errorKey ?? errorKey} />
      {errorKey?.startsWith("codeVerification_") && (
        <ResendLine loading={newCode.busy} onPress={() => newCode.request()} />
      )}
    </>
  );
}

function Description() {
  // The translated text is split into pieces, so that the link can stand wherever the language
  // needs it. Pieces of other types are drawn as plain text.
  const pieces = extractAppTextElements(
    useAppText("accountSettings_confirmDeleteAccountDescription"),
  );
  // The address comes from the texts too, and serves both as the href and as the page to open.
  const policy = useAppText("link_privacyPolicy");
  return (
    <AppTextSecondary>
      {pieces.map(({ text, type, typeOrder }) =>
        type === "Link" ? (
          <AppTextBoldSecondary
            key={`${type}${typeOrder}`}
            role="link"
            // Browsers only focus links that have an address.
            {...{ href: policy }}
            style={styles.link}
            onPress={(event) => {
              // With an href, the browser would also follow the link itself and leave the app's
              // page.
              event.preventDefault();
              void openInAppBrowser(policy).catch(alertGeneral);
            }}
          >
            {text}
          </AppTextBoldSecondary>
        ) : (
          text
        ),
      )}
    </AppTextSecondary>
  );
}

function PermanentWarning() {
  return (
    <View style={styles.warning}>
      <AppTextHeaderBold role="heading" style={styles.centred}>
        {useAppText("accountSettings_deleteAccount")}
      </AppTextHeaderBold>
      <AppTextSecondary style={styles.centred}>
        {useAppText("accountSettings_deleteAccountPermanentWarning")}
      </AppTextSecondary>
    </View>
  );
}

const styles = StyleSheet.create({
  link: { color: atomColors.T90Skobeloff, textAlign: "center" },
  warning: { gap: 12 },
  centred: { textAlign: "center" },
});
