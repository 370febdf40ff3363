import { useSheetCallbacks } from "#/state/sheetCallbacks";
import { useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { isValidEmail, normalizeEmail } from "#/services/emailAddress";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { useAppDispatch } from "#/state/storeAccess";
import { closeInviteUserBottomSheet } from "#/state/uiSection";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { MaybeBottomSheetTextInput } from "#/design/inputs/MaybeBottomSheetTextInput";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";

type Problem = "invalidAddress" | "failure";

/** Invites a user to the clinic by e-mail. */
export function InviteUserBottomSheet() {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const { onInvite } = useSheetCallbacks("inviteUserBottomSheet");
  const [email, setEmail] = useState("");
  const [problem, setProblem] = useState<Problem>();
  const { run, busy: isSending } = useOneAtATime();
  const messages: Record<Problem, string> = {
    invalidAddress: useAppText("register_invalidEmail"),
    failure: useAppText("genericError_withTryAgain"),
  };

  const submit = () =>
    run(async () => {
      const address = normalizeEmail(email);
      if (!isValidEmail(address)) {
        setProblem("invalidAddress");
        return;
      }
      setProblem(undefined);
      const isInvited = await Promise.resolve(onInvite?.(address)).then(
        () => onInvite !== undefined,
        () => false,
      );
      if (!isInvited) {
        setProblem("failure");
        return;
      }
      sheet.current?.close();
      // Never resolves, so that a second press while the sheet closes doesn't invite again.
      await new Promise<never>(() => {});
    });

  return (
    <MaybeBottomSheetMaybeModal
      bottomSheetOrModalRef={sheet}
      onClose={() => dispatch(closeInviteUserBottomSheet())}
      snapPoints={[]}
    >
      <BottomSheetOrModalTitleRow
        title={useAppText("userManagement_inviteUser")}
        onCancelPress={() => sheet.current?.close()}
      />
      <View style={styles.content}>
        <MaybeBottomSheetTextInput
          variant="box"
          label={useAppText("email")}
          value={email}
          onChangeText={(text) => {
            setEmail(text);
            setProblem(undefined);
          }}
          isValid={problem ? false : undefined}
          validationErrorMessage={problem && messages[problem]}
          autoFocus
          autoCapitalize="none"
          autoComplete="email"
          autoCorrect={false}
          inputMode="email"
          keyboardType="email-address"
          textContentType="emailAddress"
          returnKeyType="send"
          submitBehavior="submit"
          onSubmitEditing={() => void submit()}
        />
        <CallToActionButton
          text={useAppText("userManagement_sendInvitation")}
          pressableStyle={styles.button}
          disabled={!email.trim()}
          loading={isSending}
          onPress={submit}
        />
      </View>
    </MaybeBottomSheetMaybeModal>
  );
}

const styles = StyleSheet.create({
  content: {
    paddingHorizontal: designSystemSizes.layout.insetGutter,
    paddingBottom: 24,
    gap: 24,
  },
  button: { minWidth: 220, alignSelf: "center" },
});
