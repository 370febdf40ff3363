import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { selectIsMdmLoggedIn, selectIsSignedIn, useSignOut } from "#/account/authSection";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { designSystemSizes } from "#/design/tokens/sizes";
import { foundAppTextMatch, useAppText } from "#/texts/appText";

/** A managed device signs in by itself, so nobody signs out of it. */
export function SignOutButton() {
  const dispatch = useAppDispatch();
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  const { bottom: bottomOffset } = useSafeAreaInsets();
  const text = useAppText("signOut");
  const message = useAppText("verifyLoginError", { useDefaultLanguageFallback: false });
  if (!isSignedIn || isMdmLoggedIn) return null;

  const signOut = () => {
    signOutAndClearData();
    if (foundAppTextMatch(message)) dispatch(addSnackbarMessage({ message, bottomOffset }));
  };
  return (
    <View style={styles.column}>
      <CallToActionButton
        text={text}
        accessibilityLabel={text}
        buttonVariation="secondary"
        onPress={signOut}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  column: {
    width: "100%",
    maxWidth: 400,
    alignSelf: "center",
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
});
