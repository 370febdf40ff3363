/*
 * Shows a pressable notice about logging being off, with wording that depends on whether the
 * organization disabled it. Pressing it opens the logging settings in either case.
 */
import { useNavigation } from "@react-navigation/native";
import { Pressable, StyleSheet } from "react-native";
import { AppTextBoldSecondary, AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { useSessionLogging } from "../useSessionLogging";

/** Says why nothing is logged, and leads to the settings. */
export function SessionLogStatusPill() {
  const navigation = useNavigation<AppNavigation>();
  // If the organization has turned logging off, the underlined call to enable it is left out, as
  // that choice isn't the user's.
  const { disableViaOrganization } = useSessionLogging();
  // The text is fetched even when it isn't shown, because a hook can't be called conditionally.
  // For the same reason the status text below varies its key and not the call.
  const enable = useAppText("settings_sessionLoggingEnable");
  return (
    <Pressable
      role="button"
      onPress={() => navigation.navigate(Routes.SessionLoggingSettings)}
      style={({ pressed }) => [styles.pill, pressed && styles.pressed]}
    >
      <AppTextSecondary>
        {useAppText(
          disableViaOrganization ? "sessionLog_statusDisabled" : "sessionLog_disabledSubtitle",
        )}
      </AppTextSecondary>
      {!disableViaOrganization && (
        <AppTextBoldSecondary style={styles.link}>{enable}</AppTextBoldSecondary>
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  pill: {
    padding: 16,
    marginBottom: 24,
    borderRadius: 16,
    gap: 4,
    backgroundColor: atomColors.R10MistyRose,
  },
  pressed: { backgroundColor: atomColors.R20BabyBlush },
  link: { textDecorationLine: "underline" },
});
