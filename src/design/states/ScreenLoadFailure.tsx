import { useNavigation } from "@react-navigation/native";
import { useEffect } from "react";
import { useAppDispatch } from "#/core/state/storeAccess";
import { setAppFinishedLoading } from "#/core/state/uiSection";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import type { AppNavigation } from "#/routes/params";
import { leaveScreen } from "#/routes/leaveScreen";
import { useAppText } from "#/texts/appText";
import { MessageScreen } from "./MessageScreen";

/** The code of a screen could not be fetched, most likely for want of a connection. */
export function ScreenLoadFailure({ onRetry }: { onRetry: () => void }) {
  const navigation = useNavigation<AppNavigation>();
  const dispatch = useAppDispatch();
  // During the start the splash screen would hide this for ever.
  useEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  return (
    <MessageScreen picture={<OfflinePicture />} message={useAppText("clinicUnknownError")} isAlert>
      <CallToActionButton text={useAppText("tryAgain")} onPress={onRetry} />
      <CallToActionButton
        text={useAppText("accessibility_goBack")}
        buttonVariation="secondary"
        onPress={() => leaveScreen(navigation)}
      />
    </MessageScreen>
  );
}
