import CircleQuestionMark from "lucide-react-native/icons/circle-question-mark";
import ExternalLink from "lucide-react-native/icons/external-link";
import Feather from "lucide-react-native/icons/feather";
import History from "lucide-react-native/icons/history";
import Settings from "lucide-react-native/icons/settings";
import Speech from "lucide-react-native/icons/speech";
import UserCog from "lucide-react-native/icons/user-cog";
import { useAppSelector } from "#/state/storeAccess";
import type { RootState } from "#/state/RootState";
import type { Icon } from "#/design/icons/Icon";
import {
  selectLacksLiveTranslate,
  selectShowLiveTranslateTab,
} from "#/live_translate/liveTranslateSection";
import {
  selectCurrentClinic,
  selectCurrentOrganization,
  selectUserInfo,
} from "#/organization/accountSection";
import { canManageCurrentClinicUsers } from "#/organization/canManageCurrentClinicUsers";
import { openInAppBrowser } from "#/platform/links";
import { isWebBuild } from "#/platform/target";
import { Routes } from "#/routes/routes";
import { EnvironmentConfig } from "#/services/environment";
import { useSessionLogging } from "#/session_log/useSessionLogging";
import { useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";

export interface SideMenuItem {
  key: string;
  label: string;
  accessibilityLabel: string;
  icon: Icon;
  iconSize?: number;
  onPress: () => void;
  hidden?: boolean;
}

/** The screens that the menu leads to, all without params. */
export type MenuTarget =
  | "SessionLog"
  | "Dictation"
  | "LiveTranslateDemoRequest"
  | "InterpreterServices"
  | "HelpCenter"
  | "ManageUsers"
  | "Settings"
  | "Profile";

const selectCanManageUsers = (state: RootState) =>
  canManageCurrentClinicUsers(
    selectCurrentOrganization(state),
    selectCurrentClinic(state),
    selectUserInfo(state),
  );

export function useSideMenuItems(
  navigateFromMenu: (route: MenuTarget) => void,
  closeMenu: () => void,
): SideMenuItem[] {
  const { featureAvailable } = useSessionLogging();
  const showLiveTranslate = useAppSelector(selectShowLiveTranslateTab);
  const dictation = useAppSelector(selectLacksLiveTranslate)
    ? Routes.LiveTranslateDemoRequest
    : Routes.Dictation;
  const canManageUsers = useAppSelector(selectCanManageUsers);

  const item = (key: string, label: string, icon: Icon, route: MenuTarget, isShown = true) => ({
    key,
    label,
    accessibilityLabel: label,
    icon,
    hidden: !isShown,
    onPress: () => navigateFromMenu(route),
  });
  const adminPortal = useAppText("settings_linkToAdminPortal");

  return [
    item(
      "sessionLog",
      useAppText("sessionLog_title"),
      History,
      Routes.SessionLog,
      featureAvailable,
    ),
    item("dictation", useAppText("dictation_title"), Feather, dictation, showLiveTranslate),
    item(
      "interpreterServices",
      useAppText("interpreterService_tabTitle"),
      Speech,
      Routes.InterpreterServices,
    ),
    item("help", useAppText("help"), CircleQuestionMark, Routes.HelpCenter),
    item(
      "manageUsers",
      useAppText("userManagement_title"),
      UserCog,
      Routes.ManageUsers,
      canManageUsers,
    ),
    item("settings", useAppText("header_settings"), Settings, Routes.Settings),
    {
      key: "adminPortal",
      label: adminPortal,
      accessibilityLabel: adminPortal,
      icon: ExternalLink,
      iconSize: 20,
      hidden: !isWebBuild,
      onPress: () => {
        closeMenu();
        openInAppBrowser(EnvironmentConfig.ADMIN_PORTAL_URL).catch(alertGeneral);
      },
    },
  ];
}
