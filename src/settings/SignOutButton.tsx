import { StyleSheet, View } from "react-native";
import { selectIsMdmLoggedIn } from "#/organization/accountSection";
import { selectIsSignedIn, useSignOut } from "#/account/authSection";
import { useAppSelector } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppText } from "#/texts/appText";
import { showNotice } from "#/texts/eventTexts";

/** Not shown on managed devices, which sign in by themselves. */
export function SignOutButton() {
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const { signOutAndClearData } = useSignOut();
  const text = useAppText("signOut");
  if (!isSignedIn || isMdmLoggedIn) return null;

  const signOut = () => {
    signOutAndClearData();
    showNotice("verifyLoginError");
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
