import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { LeaveButton } from "#/account/LeaveButton";
import { useAppSelector } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { LoadingOverlay, useIsLongWait } from "#/design/overlays/LoadingOverlay";
import { MailPicture } from "#/design/pictures/MailPicture";
import { lazyScreen } from "#/design/states/lazyScreen";
import { LoadingScreen } from "#/design/states/LoadingScreen";
import { MessageScreen } from "#/design/states/MessageScreen";
import { atomColors } from "#/design/tokens/atomColors";
import { createRepeater } from "#/services/createRepeater";
import type { UserInfo } from "#/services/records";
import { useAppText } from "#/texts/appText";
import { acceptInvitations, InvitationsRefused } from "./acceptInvitations";
import { selectCurrentOrganization, selectUserInfo } from "./accountSection";

// Loaded only when needed, which is rare.
const UserEmailSetupContent = lazyScreen(() =>
  import("#/account/email/UserEmailSetupContent").then((room) => room.UserEmailSetupContent),
);

interface Attempt {
  userId?: UserInfo["id"];
  /** "accepted": not tried again before the next start, even if an invitation still counts as pending. */
  status: "idle" | "loading" | "error" | "accepted";
}

/** Accepts the user's invitations, automatically and on request. */
function useInvitations(user: UserInfo | null, isBehindApp: boolean) {
  const [attempt, setAttempt] = useState<Attempt>({ status: "idle" });
  const running = useRef<{ userId: UserInfo["id"]; end: Promise<void> }>(undefined);
  const [question] = useState(createRepeater);
  // The token was issued before the address was confirmed, so it has to be renewed first.
  const wasUnconfirmed = useRef(false);
  const userId = user?.id;
  const status = attempt.userId === userId ? attempt.status : "idle";
  useEffect(() => () => question.stop(), [question, userId]);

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
        question.stop();
        settle("accepted");
      },
      (error: unknown) => {
        // In front of the app there is a button to retry; behind it the request repeats by itself.
        if (isBehindApp && !(error instanceof InvitationsRefused)) question.repeat(start);
        else question.stop();
        settle("error");
        throw error;
      },
    );
  };

  const isConfirmed = user?.isEmailConfirmed === true;
  const isDue = user?.hasPendingInvite === true && status === "idle";
  const start = () => void accept().catch(() => {});
  const begin = useEffectEvent(start);
  useEffect(() => {
    if (!isDue) return;
    if (isConfirmed) begin();
    else wasUnconfirmed.current = true;
  }, [isDue, isConfirmed, userId]);

  return { status, accept };
}

/** Users who already have an organization enter the app after this time, however slow the requests are. */
const LONGEST_WAIT_MS = 2000;

/** Accepts invitations before the app opens, or behind it if that takes too long. */
export function InviteGate({ children }: { children: ReactNode }) {
  const user = useAppSelector(selectUserInfo);
  const hasPlace = useAppSelector((state) => selectCurrentOrganization(state) !== null);
  const { status, accept } = useInvitations(user, hasPlace);
  const [letIn, setLetIn] = useState<UserInfo["id"]>();
  const insets = useSafeAreaInsets();
  const notNow = useAppText("notNow");

  const userId = user?.id;
  const isOpen =
    !user ||
    letIn === userId ||
    status === "accepted" ||
    (!user.hasPendingInvite && status === "idle");
  const isHeldForAnswers = !isOpen && hasPlace && user.isEmailConfirmed;
  useEffect(() => {
    if (!isHeldForAnswers) return;
    const wait = setTimeout(() => setLetIn(userId), status === "error" ? 0 : LONGEST_WAIT_MS);
    return () => clearTimeout(wait);
  }, [isHeldForAnswers, status, userId]);

  if (isOpen) return children;
  if (status === "error" && !isHeldForAnswers)
    return <AcceptanceFailure onRetry={() => accept().catch(() => {})} />;
  if (user.isEmailConfirmed) return <Accepting />;
  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <View style={styles.column}>
        <UserEmailSetupContent userInfo={user} requestConfirmationCode onCompleted={accept} />
        {hasPlace && (
          <TextButton
            text={notNow}
            buttonVariation="secondary"
            textStyle={styles.plain}
            onPress={() => setLetIn(userId)}
          />
        )}
        <LeaveButton />
      </View>
    </View>
  );
}

function Accepting() {
  if (!useIsLongWait()) return <LoadingScreen />;
  return (
    <LoadingOverlay>
      <LeaveButton />
    </LoadingOverlay>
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
  plain: { textDecorationLine: "none" },
  column: { flex: 1, width: "100%", maxWidth: 600, paddingTop: 24, paddingBottom: 12 },
});
