import { useNavigation } from "@react-navigation/native";
import { useEffect, useState } from "react";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { LockPicture } from "#/design/pictures/LockPicture";
import { showTabs } from "#/routes/openInTab";
import type { AppNavigation } from "#/routes/params";
import { useAppText } from "#/texts/appText";
import { useOwnText } from "#/texts/ownTexts";
import { LoadingScreen } from "./LoadingScreen";
import { MessageScreen } from "./MessageScreen";

/** At a start the user's rights may come a moment after the page. */
const SETTLING_MS = 1000;

/** For a page that the user has no right to, opened by a link or after the right was withdrawn. */
export function NoAccess() {
  const navigation = useNavigation<AppNavigation>();
  const [isSure, setIsSure] = useState(false);
  useEffect(() => {
    const settling = setTimeout(() => setIsSure(true), SETTLING_MS);
    return () => clearTimeout(settling);
  }, []);
  const texts = { title: useOwnText("noAccessTitle"), message: useOwnText("noAccessMessage") };
  const home = useAppText("home");
  if (!isSure) return <LoadingScreen />;
  return (
    <MessageScreen {...texts} picture={<LockPicture width={208} height={200} />}>
      <CallToActionButton text={home} onPress={() => showTabs(navigation)} />
    </MessageScreen>
  );
}
