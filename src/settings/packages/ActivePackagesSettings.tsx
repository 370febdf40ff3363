import Info from "lucide-react-native/icons/info";
import { useMemo } from "react";
import { StyleSheet, View } from "react-native";
import { Page } from "#/design/page/Page";
import { AppTextSecondary } from "#/design/text/AppText";
import { atomColors } from "#/design/tokens/atomColors";
import { designSystemSizes } from "#/design/tokens/sizes";
import { useAppSelector } from "#/state/storeAccess";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import { getPublicPackageDisplayName } from "#/texts/contentPackages";
import { selectIsOrganizationPackageEnforced, selectPublicPackages } from "#/texts/packagesInForce";
import { PackageSettingRow } from "./PackageSettingRow";
import { getPackageKeysForToggles, switchPackage } from "./packageToggles";

/** Chooses the content packages that the app shows. */
export function ActivePackagesSettings() {
  const packages = useAppSelector(selectPublicPackages);
  const isEnforced = useAppSelector(selectIsOrganizationPackageEnforced);
  const keysInForce = useAppSelector(getPackageKeysForToggles);
  const description = useAppText("settings_activePackagesDescription");
  const inOrder = useMemo(
    () => [...packages].sort((one, other) => (one.sortOrder ?? 0) - (other.sortOrder ?? 0)),
    [packages],
  );
  return (
    <Page edgeToEdge title={useAppText("settings_activePackagesTitle")}>
      {foundAppTextMatch(description) && (
        <AppTextSecondary style={styles.text}>{description}</AppTextSecondary>
      )}
      {isEnforced && <ManagedNotice />}
      {inOrder.map((entry, index) => (
        <PackageSettingRow
          key={entry.name}
          title={getPublicPackageDisplayName(entry)}
          toggled={keysInForce.includes(entry.name)}
          disabled={isEnforced}
          isFirst={index === 0}
          onToggle={(isOn) => switchPackage(entry.name, isOn)}
        />
      ))}
    </Page>
  );
}

function ManagedNotice() {
  const text = useAppText("settings_activePackagesOrganizationManaged");
  if (!foundAppTextMatch(text)) return null;
  return (
    <View style={[styles.text, styles.notice]}>
      <Info width={20} height={20} color={atomColors.N70DavysGray} />
      <AppTextSecondary style={styles.managed}>{text}</AppTextSecondary>
    </View>
  );
}

const styles = StyleSheet.create({
  text: { marginHorizontal: designSystemSizes.layout.gutter, marginBottom: 20 },
  notice: { flexDirection: "row", gap: 12 },
  managed: { flex: 1, fontStyle: "italic", color: atomColors.N70DavysGray },
});
