import { useNavigation } from "@react-navigation/native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { EmptyResultPicture } from "#/design/pictures/EmptyResultPicture";
import { MessageScreen } from "#/design/states/MessageScreen";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";

/** An address that no screen has, such as a mistyped one. */
export function NotFound() {
  const navigation = useNavigation<AppNavigation>();
  return (
    <MessageScreen
      picture={<EmptyResultPicture width={208} height={200} />}
      title="There’s no page here"
      message="The address may be misspelled, or the page has moved."
    >
      <CallToActionButton text={useAppText("home")} onPress={() => showTabs(navigation)} />
    </MessageScreen>
  );
}
