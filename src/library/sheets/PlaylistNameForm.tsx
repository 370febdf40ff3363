/*
 * Collects a name for a new playlist and passes it to the caller's onSubmit. The text lives in
 * local state, and validity is derived from its length. The button and the keyboard's return key
 * go through the same submit function, which either shows the error, signals that work is under
 * way, or starts the caller's work.
 */
import { useState } from "react";
import { StyleSheet, View } from "react-native";
import { useOneAtATime } from "#/design/buttons/useOneAtATime";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { MaybeBottomSheetTextInput } from "#/design/inputs/MaybeBottomSheetTextInput";
import { colorThemes } from "#/design/themes/colorThemes";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { playlistNameMaxLength } from "../playlistsSection";
import { waitOn } from "./whileLoading";

interface PlaylistNameFormProps {
  /** Selected at first, so that typing replaces it. */
  proposedName?: string;
  submitText: string;
  submitTestID?: string;
  onSubmit: (name: string) => Promise<void>;
}

/** Names a new playlist, as it is typed: blanks count. */
export function PlaylistNameForm(props: PlaylistNameFormProps) {
  const { proposedName = "", submitText, submitTestID, onSubmit } = props;
  // The proposal is only the starting value; a later change of the prop does not overwrite what
  // has been typed. CopySheet cuts it to the maximum length beforehand.
  const [name, setName] = useState(proposedName);
  // Keeps the error hidden on a fresh, empty form. It turns on after leaving the field empty or
  // submitting it empty, and then stays on, so from there validity alone decides what is shown.
  const [showIndicators, setShowIndicators] = useState(false);
  const { run, busy } = useOneAtATime();
  const requiredField = useAppText("requiredField");
  const isValid = name.length > 0;

  // The order matters: an empty name is reported even while busy, and a busy form calls waitOn
  // instead of onSubmit, so a double tap does not create two playlists.
  const submit = () => {
    if (!isValid) setShowIndicators(true);
    else if (busy) waitOn();
    else void run(() => onSubmit(name));
  };

  return (
    <View style={styles.form}>
      <MaybeBottomSheetTextInput
        label={useAppText("playlists_playlistName")}
        value={name}
        onChangeText={setName}
        maxLength={playlistNameMaxLength}
        autoFocus
        selectTextOnFocus={proposedName !== ""}
        isValid={isValid}
        showValidationIndicators={showIndicators}
        validationErrorMessage={requiredField}
        accessibilityHint={requiredField}
        onBlur={() => setShowIndicators((areShown) => areShown || !isValid)}
        returnKeyType="done"
        submitBehavior="submit"
        onSubmitEditing={submit}
      />
      <CallToActionButton
        text={submitText}
        testID={submitTestID}
        colorTheme={colorThemes.playlist.button}
        pressableStyle={styles.button}
        onPress={submit}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  form: {
    paddingHorizontal: designSystemSizes.layout.insetGutter,
    paddingBottom: 24,
    gap: 24,
  },
  button: { minWidth: 220, alignSelf: "center" },
});
