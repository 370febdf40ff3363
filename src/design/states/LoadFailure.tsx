import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { OfflinePicture } from "#/design/pictures/OfflinePicture";
import { useAppText } from "#/texts/appText";
import { MessageScreen } from "./MessageScreen";

interface LoadFailureProps {
  /** Undefined if trying again wouldn't help. */
  onRetry?: () => unknown;
}

/** Shown instead of content that couldn't be loaded. */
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
