import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { LeaveButton } from "#/account/LeaveButton";
import { useAppSelector } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { MailPicture } from "#/design/pictures/MailPicture";
import { lazyScreen } from "#/design/states/lazyScreen";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { MessageScreen } from "#/design/states/MessageScreen";
import { atomColors } from "#/design/tokens/atomColors";
import type { UserInfo } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { acceptInvitations } from "./acceptInvitations";
import { selectUserInfo } from "./accountSection";

// Few starts need it.
const UserEmailSetupContent = lazyScreen(() =>
  import("#/account/email/UserEmailSetupContent").then((room) => room.UserEmailSetupContent),
);

interface Attempt {
  userId?: UserInfo["id"];
  /** "accepted": the next start looks again, should one still count as pending. */
  status: "idle" | "loading" | "error" | "accepted";
}

/** Accepts what the user was invited to, once by itself and then whenever they ask. */
function useInvitations(user: UserInfo | null) {
  const [attempt, setAttempt] = useState<Attempt>({ status: "idle" });
  const running = useRef<{ userId: UserInfo["id"]; end: Promise<void> }>(undefined);
  // A token from before the confirmation doesn't show the backend that the address is confirmed.
  const wasUnconfirmed = useRef(false);
  const userId = user?.id;
  const status = attempt.userId === userId ? attempt.status : "idle";

  const accept = async (): Promise<void> => {
    if (!userId) return;
    if (running.current?.userId === userId) return running.current.end;
    setAttempt({ userId, status: "loading" });
    const end = acceptInvitations(userId, { renewFirst: wasUnconfirmed.current });
    running.current = { userId, end };
    const settle = (next: Attempt["status"]) => {
      if (running.current?.end === end) running.current = undefined;
      setAttempt((now) => (now.userId === userId ? { userId, status: next } : now));
    };
    return end.then(
      () => {
        wasUnconfirmed.current = false;
        settle("accepted");
      },
      (error: unknown) => {
        settle("error");
        throw error;
      },
    );
  };

  const isConfirmed = user?.isEmailConfirmed === true;
  const isDue = user?.hasPendingInvite === true && status === "idle";
  const start = useEffectEvent(() => void accept().catch(() => {}));
  useEffect(() => {
    if (!isDue) return;
    if (isConfirmed) start();
    else wasUnconfirmed.current = true;
  }, [isDue, isConfirmed, userId]);

  return { status, accept };
}

/** Whoever has been invited somewhere joins before they see the tabs. */
export function InviteGate({ children }: { children: ReactNode }) {
  const user = useAppSelector(selectUserInfo);
  const { status, accept } = useInvitations(user);
  const insets = useSafeAreaInsets();

  if (!user || status === "accepted" || (!user.hasPendingInvite && status === "idle"))
    return children;
  if (status === "error") return <AcceptanceFailure onRetry={() => accept().catch(() => {})} />;
  if (user.isEmailConfirmed) return <LoadingScreen />;
  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <View style={styles.column}>
        <UserEmailSetupContent userInfo={user} requestConfirmationCode onCompleted={accept} />
        <LeaveButton />
      </View>
    </View>
  );
}

function AcceptanceFailure({ onRetry }: { onRetry: () => Promise<void> }) {
  return (
    <MessageScreen
      picture={<MailPicture />}
      message={useAppText("genericError_withTryAgain")}
      isAlert
    >
      <CallToActionButton text={useAppText("tryAgain")} onPress={onRetry} />
      <LeaveButton />
    </MessageScreen>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: "center", backgroundColor: atomColors.N10White },
  column: { flex: 1, width: "100%", maxWidth: 600, paddingTop: 24, paddingBottom: 12 },
});
