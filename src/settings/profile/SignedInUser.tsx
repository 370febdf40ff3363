import { StyleSheet, View } from "react-native";
import { useAppSelector } from "#/state/storeAccess";
import { FilledCheck } from "#/design/icons/FilledCheck";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { designSystemSizes } from "#/design/tokens/sizes";
import { theme } from "#/design/tokens/theme";
import { selectUserInfo } from "#/organization/accountSection";
import { useAppText } from "#/texts/appText";
import { SignOutButton } from "../SignOutButton";

/** The user's address and the button to sign out, at the foot of the profile. */
export function SignedInUser() {
  const user = useAppSelector(selectUserInfo);
  const confirmed = useAppText("emailVerified");
  return (
    <View>
      <View style={styles.texts}>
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
      </View>
      <SignOutButton />
    </View>
  );
}

const styles = StyleSheet.create({
  texts: {
    alignItems: "center",
    marginBottom: 20,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  pale: { color: theme.text.pale, textAlign: "center" },
  name: { flexDirection: "row", alignItems: "center", maxWidth: "100%", gap: 6 },
  address: { flexShrink: 1 },
});
