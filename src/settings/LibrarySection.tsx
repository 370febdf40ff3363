import { useNavigation } from "@react-navigation/native";
import { selectIsSignedIn } from "#/account/authSection";
import { DetailedMenuItem } from "#/design/cards/DetailedMenuItem";
import { MenuSection } from "#/design/cards/MenuSection";
import { isWebBuild } from "#/platform/target";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { UserProperties } from "#/services/telemetry/userProperties";
import { selectShowReplies, setShowReplies } from "#/state/settingsSection";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import { selectPublicPackages } from "#/texts/packagesInForce";
import { OfflineSoundsItem } from "./offlineSounds/OfflineSoundsItem";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";

/** Settings of the phrase library: what is shown, and what is kept on the device. */
export function LibrarySection() {
  const dispatch = useAppDispatch();
  const toggleShowReplies = (isOn: boolean) => {
    dispatch(setShowReplies(isOn));
    UserProperties.repliesEnabled(isOn);
  };
  return (
    <MenuSection title={useAppText("activeLibrary")}>
      <PackagesItem />
      {!isWebBuild && <OfflineSoundsItem />}
      <TogglyMenuItem
        text={useAppText("settings_showPhraseReplies")}
        toggled={useAppSelector(selectShowReplies)}
        onToggle={toggleShowReplies}
      />
    </MenuSection>
  );
}

function PackagesItem() {
  const navigation = useNavigation<AppNavigation>();
  const isSignedIn = useAppSelector(selectIsSignedIn);
  const hasPackages = useAppSelector((state) => selectPublicPackages(state).length > 0);
  const text = useAppText("settings_activePackagesMenuItemTitle", {
    useDefaultLanguageFallback: false,
  });
  if (!isSignedIn || !hasPackages || !foundAppTextMatch(text)) return null;
  return (
    <DetailedMenuItem
      text={text}
      buttonAccessibilityLabel={text}
      onPressed={() => navigation.navigate(Routes.ActivePackagesSettings)}
    />
  );
}
