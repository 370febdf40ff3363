import { NavigationContext } from "@react-navigation/native";
import { use, useEffect, useEffectEvent } from "react";
import { useAppDispatch } from "#/state/storeAccess";
import { setAppFinishedLoading } from "#/state/uiSection";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { whenNetworkReturns } from "#/platform/network/whenNetworkReturns";
import { leaveScreen } from "#/routes/leaveScreen";
import { useAppText } from "#/texts/appText";
import { MessageScreen } from "./MessageScreen";

/** The code of a screen could not be fetched, most likely for want of a connection. Once that is back it opens by itself. */
export function ScreenLoadFailure({ onRetry }: { onRetry: () => void }) {
  // None around the questions before the app, such as that for the clinic.
  const navigation = use(NavigationContext);
  const dispatch = useAppDispatch();
  const goBack = useAppText("accessibility_goBack");
  // During the start the splash screen would hide this for ever.
  useEffect(() => {
    dispatch(setAppFinishedLoading());
  }, [dispatch]);
  const retry = useEffectEvent(onRetry);
  useEffect(() => whenNetworkReturns(() => retry()), []);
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
