/*
 * Lists the entries of the help center, each a menu item with its own action. Two of them open web
 * pages, one starts a mail, and the rest move to other screens of the app. The list keeps no
 * state; the entry for the profile appears only if the user may open it.
 */
import { useNavigation } from "@react-navigation/native";
import ExternalLink from "lucide-react-native/icons/external-link";
import ListMusic from "lucide-react-native/icons/list-music";
import Mail from "lucide-react-native/icons/mail";
import MessageCircleQuestionMark from "lucide-react-native/icons/message-circle-question-mark";
import MessageSquare from "lucide-react-native/icons/message-square";
import ShieldCheck from "lucide-react-native/icons/shield-check";
import User from "lucide-react-native/icons/user";
import { PlainMenuItem } from "#/design/cards/PlainMenuItem";
import type { Icon } from "#/design/icons/Icon";
import { Page } from "#/design/page/Page";
import { atomColors } from "#/design/tokens/atomColors";
import { openInAppBrowser } from "#/platform/links";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { useAppText } from "#/texts/appText";
import type { AppTextKey } from "#/texts/AppTextKey";
import { textNow } from "#/texts/eventTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { useCanAccessProfile } from "#/settings/useCanAccessProfile";
import { composeMailToLMR } from "./contactLinks";

/**
 * The address is itself an app text, looked up at the press, so it follows the texts in use at
 * that moment. `void` drops the promise, as the press handler waits for nothing, and a failure
 * ends in the general alert.
 */
const openPage = (addressKey: AppTextKey) =>
  void openInAppBrowser(textNow(addressKey)).catch(alertGeneral);

/** Links to help pages, and ways to contact the support team. */
export function HelpCenter() {
  const navigation = useNavigation<AppNavigation>();
  // The hooks inside this JSX run on every render: `useCanAccessProfile()` stands to the left of
  // `&&`, so the entry is conditional but the call is not.
  return (
    <Page edgeToEdge title={useAppText("helpCenter")}>
      <Entry
        textKey="faq"
        icon={MessageCircleQuestionMark}
        isOutside
        onPressed={() => openPage("link_faq")}
      />
      <Entry
        textKey="trustCenter"
        icon={ShieldCheck}
        isOutside
        onPressed={() => openPage("link_trustCenter")}
      />
      <Entry
        textKey="feedbackTitle"
        icon={MessageSquare}
        onPressed={() => navigation.navigate(Routes.FeedbackTypeSelector)}
      />
      <Entry textKey="aboutContact" icon={Mail} onPressed={composeMailToLMR} />
      {useCanAccessProfile() && (
        <Entry
          textKey="profileHeader"
          icon={User}
          onPressed={() => navigation.navigate(Routes.Profile)}
        />
      )}
      <Entry
        textKey="playlistDemo_SplashScreen"
        icon={ListMusic}
        onPressed={() => navigation.navigate(Routes.TutorialSplashScreen)}
      />
    </Page>
  );
}

interface EntryProps {
  textKey: AppTextKey;
  icon: Icon;
  /** Opens a page outside the app. */
  isOutside?: boolean;
  /**
   * Does the actual opening; `isOutside` merely adds the mark at the right.
   */
  onPressed: () => void;
}

/**
 * `icon` is renamed to `Glyph` because JSX treats a lowercase tag as a built-in element, not as a
 * component.
 */
function Entry({ textKey, icon: Glyph, isOutside = false, onPressed }: EntryProps) {
  return (
    <PlainMenuItem
      text={useAppText(textKey)}
      icon={<Glyph width={24} height={24} color={atomColors.T80LMRTealDark} />}
      rightAdornment={
        isOutside && <ExternalLink width={18} height={18} color={atomColors.N60SpanishGray} />
      }
      onPressed={onPressed}
    />
  );
}
