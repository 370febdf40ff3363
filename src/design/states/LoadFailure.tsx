import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { useAppText } from "#/texts/appText";
import { MessageScreen } from "./MessageScreen";

interface LoadFailureProps {
  /** Another try; none where it would lead nowhere. */
  onRetry?: () => unknown;
}

/** In place of what couldn't be loaded. */
export function LoadFailure({ onRetry }: LoadFailureProps) {
  const tryAgain = useAppText("tryAgain");
  return (
    <MessageScreen
      picture={<OfflinePicture />}
      message={useAppText("genericError_withTryAgain")}
      isAlert
    >
      {onRetry && <CallToActionButton text={tryAgain} onPress={onRetry} />}
    </MessageScreen>
  );
}
