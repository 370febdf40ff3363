/*
 * Lists one card per type of feedback that users can choose and opens the form for the pressed
 * one. The list and its order come from the keys of `issueTypeMessageKeys`, which also give each
 * card its title, while `icons` adds the picture. Nothing is stored here: the choice travels to
 * the form as the `selectedType` route parameter.
 */
import { useNavigation } from "@react-navigation/native";
import BookOpenCheck from "lucide-react-native/icons/book-open-check";
import Languages from "lucide-react-native/icons/languages";
import MessageSquarePlus from "lucide-react-native/icons/message-square-plus";
import Rocket from "lucide-react-native/icons/rocket";
import TriangleAlert from "lucide-react-native/icons/triangle-alert";
import { IconBackground } from "#/design/cards/IconBackground";
import { MediumCard } from "#/design/cards/MediumCard";
import type { Icon } from "#/design/icons/Icon";
import { Page } from "#/design/page/Page";
import { atomColors } from "#/design/tokens/atomColors";
import type { AppNavigation } from "#/routes/params";
import { Routes } from "#/routes/routes";
import { foundAppTextMatch, useAppText } from "#/texts/appText";
import { issueTypeMessageKeys, type OfferedFeedbackType } from "./feedbackTypes";

/**
 * As a `Record` over the offered types, this fails to compile when a type is added without an
 * icon.
 */
const icons: Record<OfferedFeedbackType, Icon> = {
  PHRASE_REQUEST: MessageSquarePlus,
  FEATURE_REQUEST: Rocket,
  LANGUAGE_REQUEST: Languages,
  TYPOS: BookOpenCheck,
  BUG: TriangleAlert,
};
/**
 * The cast is needed because `Object.keys` is typed as plain strings.
 */
const types = Object.keys(issueTypeMessageKeys) as OfferedFeedbackType[];

/** The first step of the feedback form: its type. */
export function FeedbackTypeSelector() {
  // Without the fallback, a language that lacks this text gives no match, and the page then goes
  // without a title instead of showing one in another language.
  const title = useAppText("feedback_selectFeedbackTypeTitle", {
    useDefaultLanguageFallback: false,
  });
  return (
    <Page title={foundAppTextMatch(title) ? title : undefined}>
      {types.map((type) => (
        <TypeCard key={type} type={type} />
      ))}
    </Page>
  );
}

function TypeCard({ type }: { type: OfferedFeedbackType }) {
  const navigation = useNavigation<AppNavigation>();
  const Glyph = icons[type];
  return (
    <MediumCard
      title={useAppText(issueTypeMessageKeys[type])}
      icon={
        <IconBackground size={48} backgroundColor={atomColors.T20LightCyan}>
          <Glyph width={24} height={24} color={atomColors.T80LMRTealDark} />
        </IconBackground>
      }
      onPress={() =>
        navigation.navigate(Routes.Feedback, { selectedType: type, sourceScene: Routes.Settings })
      }
    />
  );
}
