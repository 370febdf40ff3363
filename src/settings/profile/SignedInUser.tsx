import { StyleSheet, View } from "react-native";
import { selectIsMdmLoggedIn } from "#/account/authSection";
import { useAppSelector } from "#/core/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { FilledCheck } from "#/design/icons/FilledCheck";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { selectUserInfo } from "#/organization/accountSection";
import { useAppText } from "#/texts/appText";
import { useSignOutByHand } from "../useSignOutByHand";

/** The foot of the profile. A managed device signs in by itself, so nobody signs out of it. */
export function SignedInUser() {
  const user = useAppSelector(selectUserInfo);
  const isMdmLoggedIn = useAppSelector(selectIsMdmLoggedIn);
  const handleSignOut = useSignOutByHand();
  const signOut = useAppText("signOut");
  const confirmed = useAppText("emailVerified");
  return (
    <View style={styles.foot}>
      <AppTextBoldSecondary numberOfLines={1} adjustsFontSizeToFit style={styles.pale}>
        {useAppText("youAreSignedIn")}
      </AppTextBoldSecondary>
      <View style={styles.name}>
        <AppTextSecondary numberOfLines={1} style={[styles.pale, styles.address]}>
          {user?.email || user?.username}
        </AppTextSecondary>
        {user?.email && user.isEmailConfirmed && (
          <View role="img" aria-label={confirmed}>
            <FilledCheck width={16} height={16} />
          </View>
        )}
      </View>
      {!isMdmLoggedIn && (
        <CallToActionButton
          text={signOut}
          accessibilityLabel={signOut}
          buttonVariation="secondary"
          onPress={handleSignOut}
          pressableStyle={styles.button}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  foot: {
    width: "100%",
    maxWidth: 400,
    alignSelf: "center",
    alignItems: "center",
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  pale: { color: theme.text.pale, textAlign: "center" },
  name: { flexDirection: "row", alignItems: "center", maxWidth: "100%", gap: 6 },
  address: { flexShrink: 1 },
  button: { alignSelf: "stretch", marginTop: 20 },
});
