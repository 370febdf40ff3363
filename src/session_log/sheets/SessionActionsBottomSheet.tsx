import Archive from "lucide-react-native/icons/archive";
import Copy from "lucide-react-native/icons/copy";
import Trash2 from "lucide-react-native/icons/trash-2";
import { useRef } from "react";
import { StyleSheet, View } from "react-native";
import { TextButton } from "#/design/buttons/TextButton";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { BottomSheet } from "#/design/sheets/BottomSheet";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { designSystemSizes } from "#/design/tokens/sizes";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import {
  closeSessionActionsBottomSheet,
  openSessionCopyBottomSheet,
  selectSessionActionsBottomSheet,
} from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { askFirst } from "#/texts/eventTexts";
import { clearSessionLog } from "../clearSessionLog";
import { saveCurrentSession, selectSessionLogEntriesBySessionId } from "../sessionLoggingSection";

/** Copies, saves or deletes a day of the log. */
export function SessionActionsBottomSheet() {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const { isLargeScreen } = useMediaQueries();
  const { visible, groupTitle, sessionId } = useAppSelector(selectSessionActionsBottomSheet);
  const entries = useAppSelector((state) => selectSessionLogEntriesBySessionId(state, sessionId));
  const copyText = useAppText("sessionLog_primaryCopyCta");
  const saveText = useAppText("sessionLog_saveSessionButton");
  const deleteText = useAppText("delete");
  if (!visible) return null;

  /** Closes the sheet first, or it would cover the question. */
  const close = () => dispatch(closeSessionActionsBottomSheet());
  const copy = () => {
    amplitudeLogger.logSessionLogActionSelected("copy");
    close();
    if (sessionId) dispatch(openSessionCopyBottomSheet({ sessionId }));
  };
  const save = async () => {
    amplitudeLogger.logSessionLogActionSelected("save");
    close();
    const isSure = await askFirst({
      title: "sessionLog_saveConfirmationTitle",
      message: "sessionLog_saveConfirmationBody",
      confirm: "sessionLog_saveConfirmationCta",
    });
    if (isSure) dispatch(saveCurrentSession({ entryIds: entries.map(({ id }) => id) }));
  };
  const clear = async () => {
    amplitudeLogger.logSessionLogActionSelected("clear");
    close();
    const isSure = await askFirst({
      title: "sessionLog_deleteSingleTranslationLogHeader",
      message: "sessionLog_deleteSingleTranslaionLogDescription",
      confirm: "delete",
      isDestructive: true,
    });
    if (isSure && sessionId) clearSessionLog({ sessionId });
  };

  const look = {
    iconSize: isLargeScreen ? 30 : 25,
    textStyle: styles.text,
    disabled: entries.length === 0,
  };
  return (
    <BottomSheet bottomSheetRef={sheet} onClose={close} snapPoints={[]} enableDynamicSizing>
      <BottomSheetOrModalTitleRow
        title={groupTitle ?? copyText}
        onCancelPress={() => sheet.current?.close()}
      />
      <View style={styles.actions}>
        <TextButton {...look} text={copyText} icon={Copy} onPress={copy} />
        <TextButton {...look} text={saveText} icon={Archive} onPress={save} />
        <TextButton
          {...look}
          text={deleteText}
          icon={Trash2}
          colorProfile="destructive"
          onPress={clear}
        />
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  actions: {
    alignItems: "flex-start",
    gap: 12,
    paddingHorizontal: designSystemSizes.layout.insetGutter,
    paddingBottom: 24,
  },
  text: { textAlign: "left" },
});
