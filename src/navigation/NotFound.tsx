import { useNavigation } from "@react-navigation/native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { EmptyResultPicture } from "#/design/pictures/EmptyResultPicture";
import { MessageScreen } from "#/design/states/MessageScreen";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { useOwnText } from "#/texts/ownTexts";

/** An address that no screen has, such as a mistyped one. */
export function NotFound() {
  const navigation = useNavigation<AppNavigation>();
  return (
    <MessageScreen
      picture={<EmptyResultPicture width={208} height={200} />}
      title={useOwnText("noPageTitle")}
      message={useOwnText("noPageMessage")}
    >
      <CallToActionButton text={useAppText("home")} onPress={() => showTabs(navigation)} />
    </MessageScreen>
  );
}
