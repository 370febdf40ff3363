import { useNavigation } from "@react-navigation/native";
import { Pressable, StyleSheet, View } from "react-native";
import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import { NavigationFilledRightIcon } from "#/design/headers/NavigationFilledRightIcon";
import { AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { atomTypography } from "#/design/tokens/atomTypography";
import { designSystemSizes } from "#/design/tokens/sizes";
import {
  selectCurrentClinic,
  selectCurrentOrganization,
  selectUserInfo,
} from "#/organization/accountSection";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import { useCanAccessProfile } from "./useCanAccessProfile";

const selectIsTeam = (state: RootState) => selectCurrentOrganization(state)?.type === "Team";

/** A clinic's own account would show the same name twice. */
function selectClinicLine(state: RootState): string | undefined {
  const user = selectUserInfo(state);
  const clinicName = selectCurrentClinic(state)?.username;
  const isSame = user?.isClinicAccount && user.username.toLowerCase() === clinicName?.toLowerCase();
  return isSame ? undefined : clinicName;
}

/** Shows the signed-in user, and opens the profile. */
export function ProfileBadge({ onPressOverride }: { onPressOverride?: () => void }) {
  const navigation = useNavigation<AppNavigation>();
  const canAccessProfile = useCanAccessProfile();
  const profile = useAppText("profileHeader");
  const changeClinic = useAppText("settings_changeClinic");
  if (!canAccessProfile) {
    return (
      <View style={styles.badge}>
        <Names />
      </View>
    );
  }
  return (
    <Pressable
      role="button"
      aria-label={profile}
      onPress={onPressOverride ?? (() => navigation.navigate(Routes.Profile))}
      style={({ pressed }) => [styles.badge, pressed && styles.pressed]}
    >
      <Names />
      <View role="img" aria-label={changeClinic} style={styles.chevron}>
        <NavigationFilledRightIcon
          color={atomColors.P80LMRPinkDark}
          backgroundColor={atomColors.P10LavenderBlush}
        />
      </View>
    </Pressable>
  );
}

function Names() {
  const user = useAppSelector(selectUserInfo);
  const isTeam = useAppSelector(selectIsTeam);
  const clinicLine = useAppSelector(selectClinicLine);
  const notLoggedIn = useAppText("notLoggedInLabel");
  const base = useMediaQueries().isTablet ? 18 : 15;
  const nobody = isTeam ? "" : notLoggedIn;
  return (
    <View style={styles.names}>
      <AppTextSecondary numberOfLines={1} fontSizeMultiplier={19 / base} style={styles.name}>
        {user ? user.name?.trim() || user.username : nobody}
      </AppTextSecondary>
      {clinicLine !== undefined && (
        <AppTextSecondary numberOfLines={1} fontSizeMultiplier={15 / base} style={styles.clinic}>
          {clinicLine}
        </AppTextSecondary>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    flexDirection: "row",
    alignItems: "center",
    minHeight: 64,
    marginVertical: 8,
    paddingVertical: 8,
    paddingHorizontal: designSystemSizes.layout.gutter,
  },
  pressed: { backgroundColor: atomColors.N20Cultured },
  names: { flex: 1, minWidth: 0, paddingRight: 16 },
  name: { color: atomColors.N90EerieBlack, fontWeight: atomTypography.weight.heavy800 },
  clinic: { color: atomColors.N70DavysGray, fontWeight: atomTypography.weight.roman400 },
  chevron: { marginLeft: 8 },
});
