import { useEffect, useRef, useState } from "react";
import { StyleSheet, View } from "react-native";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { BottomSheet } from "#/design/sheets/BottomSheet";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { clipboard } from "#/platform/clipboard";
import { target } from "#/platform/target";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { TogglyMenuItem } from "#/design/cards/TogglyMenuItem";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { closeSessionCopyBottomSheet, selectSessionCopyBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { showNotice, textNow } from "#/texts/eventTexts";
import { alertGeneral } from "#/texts/generalAlert";
import { dateTextNow } from "#/texts/useDateText";
import { formatSessionLogForClipboard } from "../sessionLogClipboard";
import { markLogCopied, selectSessionLoggingSessionById } from "../sessionLoggingSection";
import type { SessionLogCopyMode, SessionLogSession } from "../sessionLoggingState";

/** Copies a day or a saved session to the clipboard, in one language or both. */
export function SessionCopyBottomSheet() {
  const dispatch = useAppDispatch();
  const { visible, sessionId } = useAppSelector(selectSessionCopyBottomSheet);
  const session = useAppSelector((state) => selectSessionLoggingSessionById(state, sessionId));
  const isGone = visible && !session;
  useEffect(() => {
    if (isGone) dispatch(closeSessionCopyBottomSheet());
  }, [isGone, dispatch]);
  return visible && session ? <CopyOptions session={session} /> : null;
}

const getMode = (staff: boolean, patient: boolean): SessionLogCopyMode | undefined =>
  staff ? (patient ? "bilingual" : "hcpOnly") : patient ? "patientOnly" : undefined;

async function copySession({ id, entries }: SessionLogSession, mode: SessionLogCopyMode) {
  const text = formatSessionLogForClipboard({
    entries,
    mode,
    labels: {
      headingForDate: (day) => dateTextNow(day, "PPP"),
      time: (time) => dateTextNow(time, "HH:mm"),
      translationMethod: {
        verified: textNow("sessionLog_badgeVerified"),
        machine: textNow("sessionLog_badgeMachine"),
      },
    },
  });
  await clipboard.writeText(text);
  getStore().dispatch(markLogCopied({ mode, sessionId: id }));
  // Android shows a notice of its own.
  if (target !== "android") showNotice("copiedToClipboard");
  const targetLanguages = entries.flatMap(({ targetLanguageCode }) => targetLanguageCode || []);
  amplitudeLogger.logSessionLogExport(mode, {
    userLanguage: entries[0]?.sourceLanguageCode,
    targetLanguages: [...new Set(targetLanguages)],
  });
}

function CopyOptions({ session }: { session: SessionLogSession }) {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const [withStaff, setWithStaff] = useState(true);
  const [withPatient, setWithPatient] = useState(true);
  const mode = getMode(withStaff, withPatient);

  const handleCopy = async () => {
    if (!mode || session.entries.length === 0) return;
    const isCopied = await copySession(session, mode).then(
      () => true,
      () => false,
    );
    if (isCopied) sheet.current?.close();
    else await alertGeneral();
  };
  return (
    <BottomSheet
      bottomSheetRef={sheet}
      onClose={() => dispatch(closeSessionCopyBottomSheet())}
      snapPoints={[]}
      enableDynamicSizing
    >
      <BottomSheetOrModalTitleRow
        title={useAppText("sessionLog_copyOptionsTitle")}
        onCancelPress={() => sheet.current?.close()}
      />
      <TogglyMenuItem
        text={useAppText("sessionLog_myLanguageCopyCta")}
        toggled={withStaff}
        onToggle={setWithStaff}
      />
      <TogglyMenuItem
        text={useAppText("sessionLog_targetLanguageCopyCta")}
        toggled={withPatient}
        onToggle={setWithPatient}
      />
      <View style={styles.button}>
        <CallToActionButton
          text={useAppText("sessionLog_primaryCopyCta")}
          disabled={!mode || session.entries.length === 0}
          onPress={handleCopy}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ button: { alignItems: "center", padding: 24 } });
