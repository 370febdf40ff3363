import { NavigationContext } from "@react-navigation/native";
import { use, useEffect, useEffectEvent } from "react";
import { useAppDispatch } from "#/state/storeAccess";
import { setAppFinishedLoading } from "#/state/uiSection";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { network } from "#/platform/network";
import { whenNetworkReturns } from "#/platform/network/whenNetworkReturns";
import { restart } from "#/platform/restart";
import { isWebBuild } from "#/platform/target";
import { leaveScreen } from "#/routes/leaveScreen";
import { useAppText } from "#/texts/appText";
import { MessageScreen } from "./MessageScreen";

/**
 * With a network, most likely a newer release has taken the place of this page's files: only a new page finds the
 * screen.
 */
async function tryAgain(onRetry: () => void): Promise<void> {
  if (isWebBuild && (await network.refresh()).isInternetReachable) restart();
  else onRetry();
}

/** The code of a screen could not be fetched. When the network returns, the screen opens by itself. */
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
      <CallToActionButton text={useAppText("tryAgain")} onPress={() => tryAgain(onRetry)} />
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
