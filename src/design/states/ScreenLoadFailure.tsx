import { NavigationContext } from "@react-navigation/native";
import { use, useEffect } from "react";
import { useAppDispatch } from "#/state/storeAccess";
import { setAppFinishedLoading } from "#/state/uiSection";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { leaveScreen } from "#/routes/leaveScreen";
import { useAppText } from "#/texts/appText";
import { MessageScreen } from "./MessageScreen";

/** The code of a screen could not be fetched, most likely for want of a connection. */
export function ScreenLoadFailure({ onRetry }: { onRetry: () => void }) {
  // None around the questions before the app, such as that for the clinic.
  const navigation = use(NavigationContext);
  const dispatch = useAppDispatch();
  const goBack = useAppText("accessibility_goBack");
  // During the start the splash screen would hide this for ever.
  useEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  return (
    <MessageScreen picture={<OfflinePicture />} message={useAppText("clinicUnknownError")} isAlert>
      <CallToActionButton text={useAppText("tryAgain")} onPress={onRetry} />
      {navigation && (
        <CallToActionButton
          text={goBack}
          buttonVariation="secondary"
          onPress={() => leaveScreen(navigation)}
        />
      )}
    </MessageScreen>
  );
}
