import { useNavigation } from "@react-navigation/native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { EmptyResultPicture } from "#/design/pictures/EmptyResultPicture";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { useOwnText } from "#/texts/ownTexts";
import { MessageScreen } from "./MessageScreen";

interface NotFoundProps {
  /** Where "Home" leads, if not to the tabs as they were left. */
  onHome?: () => void;
}

/** For an address that no screen has, such as a mistyped one, or whose content is gone. */
export function NotFound({ onHome }: NotFoundProps) {
  const navigation = useNavigation<AppNavigation>();
  return (
    <MessageScreen
      picture={<EmptyResultPicture width={208} height={200} />}
      title={useOwnText("noPageTitle")}
      message={useOwnText("noPageMessage")}
    >
      <CallToActionButton
        text={useAppText("home")}
        onPress={onHome ?? (() => showTabs(navigation))}
      />
    </MessageScreen>
  );
}
