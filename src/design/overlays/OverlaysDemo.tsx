/*
 * Renders a row of buttons, each of which opens one kind of overlay, so that its look can be
 * checked with awkward content. Popups and notices go through the store by dispatch, the
 * translation viewer and the alert are plain function calls, and the three sheets are drawn here
 * from the local `sheet` state. The loading button calls `coverScreen` at the press and runs the
 * function it returned two seconds later. Sheets are closed in two steps: a button asks the sheet
 * through `handle`, and the sheet's `onClose` then sets the state back to null.
 */
import { useRef, useState, type ReactElement } from "react";
import { StyleSheet, View } from "react-native";
import { Watched } from "#/platform/Watched";
import { addSnackbarMessage } from "#/state/snackbarSection";
import { coverScreen } from "#/state/coverScreen";
import { useAppDispatch } from "#/state/storeAccess";
import { CallToActionButton } from "#/design/buttons/CallToActionButton";
import { TextButton } from "#/design/buttons/TextButton";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { BottomSheet } from "#/design/sheets/BottomSheet";
import { BottomSheetScrollView } from "#/design/sheets/BottomSheetScrollView";
import { MaybeBottomSheetMaybeModal } from "#/design/sheets/MaybeBottomSheetMaybeModal";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { AppTextSecondary } from "#/design/text/AppText";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { atomColors } from "#/design/tokens/atomColors";
import { alertGeneral } from "#/texts/generalAlert";
import { openPopup } from "./popupSection";
import { showTranslation, type TranslationPlayer } from "./shownTranslation";

/**
 * Its very long compound words are hard to wrap, so it doubles as filler for rows, popups and the
 * notice.
 */
const german =
  "Haben Sie eine Krankenversicherungskarte oder eine Auslandskrankenversicherung dabei?";
/**
 * Each entry becomes one viewer button, with the key in its label. They vary in length and script:
 * Arabic runs from right to left, Thai and Chinese have no spaces between words, and `long`
 * repeats the German question 12 times.
 */
const sentences: Record<string, string> = {
  short: "Are you in pain?",
  german,
  arabic: "هل تعاني من أي حساسية تجاه الأدوية أو الأطعمة؟",
  thai: "คุณเคยมีอาการแพ้ยาหรืออาหารชนิดใดชนิดหนึ่งหรือไม่",
  chinese: "您是否对任何药物或食物过敏？",
  long: Array.from({ length: 12 }, () => german).join(" "),
};

/**
 * Satisfies the viewer without any sound. Nothing here changes the state, so it goes on reporting
 * that playing is possible and that nothing plays, whatever is pressed.
 */
const mutePlayer: TranslationPlayer = {
  state: new Watched({ canPlay: true, isLoading: false, isPlaying: false }),
  playOrStop() {},
  stop() {},
};

/** Opens every overlay, for looking at them in the gallery. */
export function OverlaysDemo() {
  const dispatch = useAppDispatch();
  // One value for three sheets, so at most one of them is mounted, and null means none. That is
  // also why they can share `handle`, `title` and `closer`.
  const [sheet, setSheet] = useState<"content" | "scrolling" | "fixed" | null>(null);
  const { height } = useMediaQueries();
  const handle = useRef<SheetHandle>(null);
  // Takes the sheet out of the tree. Without it `sheet` would keep its value, and a second press
  // on the same button would change nothing.
  const gone = () => setSheet(null);

  // `more` is spread last, so a caller can add options or override the two buttons that are
  // switched on here.
  const popup = (content: ReactElement, title: string, more?: object) =>
    dispatch(openPopup({ content, title, closeButton: true, acceptButton: true, ...more }));
  const openViewer = (translationText: string) =>
    showTranslation({ activeTab: "translation", translationText }, mutePlayer);

  // Thirty rows give the scrolling sheet something to scroll, four keep the content sheet short.
  // The fixed sheet leaves them out. The index can be the key because rows are never reordered.
  const rows = Array.from({ length: sheet === "scrolling" ? 30 : 4 }, (_, row) => (
    <View key={row} style={styles.row}>
      <AppTextSecondary>{`${row + 1}. ${german}`}</AppTextSecondary>
    </View>
  ));
  const closer = (
    <View style={styles.closer}>
      <CallToActionButton text="Schließen" onPress={() => handle.current?.close()} />
    </View>
  );
  const title = (
    <BottomSheetOrModalTitleRow
      title="Playlist-Aktionen"
      onCancelPress={() => handle.current?.close()}
    />
  );

  return (
    // Sheets cover their parent. This one stands for a screen, since the gallery is a long list.
    <View style={{ minHeight: height }}>
      <View style={styles.buttons}>
        <TextButton text="Sheet" onPress={() => setSheet("content")} />
        <TextButton text="Scrolling sheet" onPress={() => setSheet("scrolling")} />
        <TextButton text="Fixed sheet" onPress={() => setSheet("fixed")} />
        <TextButton
          text="Popup"
          onPress={() =>
            popup(<AppTextSecondary>{german}</AppTextSecondary>, "Konto endgültig löschen?", {
              acceptButtonText: "Endgültig löschen",
              acceptButtonTextColor: atomColors.R80LmrRedDark,
            })
          }
        />
        <TextButton
          text="A popup, then another"
          onPress={() => {
            // The second call comes while the first popup is normally still open, which shows a
            // replacement. If the first has been closed by then, "Second" opens like any other
            // popup.
            popup(<AppTextSecondary>Another one takes its place.</AppTextSecondary>, "First");
            setTimeout(() => popup(<AppTextSecondary>{german}</AppTextSecondary>, "Second"), 1000);
          }}
        />
        <TextButton
          text="Notice"
          onPress={() => dispatch(addSnackbarMessage({ message: german, bottomOffset: 0 }))}
        />
        <TextButton text="Alert" onPress={() => void alertGeneral()} />
        <TextButton text="Loading" onPress={() => void setTimeout(coverScreen(), 2000)} />
        {Object.entries(sentences).map(([name, text]) => (
          <TextButton key={name} text={`Viewer: ${name}`} onPress={() => openViewer(text)} />
        ))}
      </View>
      {sheet === "content" ? (
        <MaybeBottomSheetMaybeModal
          bottomSheetOrModalRef={handle}
          onClose={gone}
          snapPoints={[]}
          contentContainerStyle={styles.sheet}
        >
          {title}
          {rows}
          {closer}
        </MaybeBottomSheetMaybeModal>
      ) : null}
      {sheet === "scrolling" ? (
        <MaybeBottomSheetMaybeModal
          bottomSheetOrModalRef={handle}
          onClose={gone}
          contentIsScrollable
        >
          <BottomSheetScrollView contentContainerStyle={styles.sheet}>
            {title}
            {rows}
            {closer}
          </BottomSheetScrollView>
        </MaybeBottomSheetMaybeModal>
      ) : null}
      {sheet === "fixed" ? (
        <BottomSheet
          bottomSheetRef={handle}
          onClose={gone}
          dismissible={false}
          snapPoints={["50%"]}
          contentContainerStyle={styles.sheet}
        >
          {title}
          {closer}
        </BottomSheet>
      ) : null}
    </View>
  );
}

/**
 * `closer` has no bottom margin because `sheet` already leaves 24 below the content. With both,
 * the gap would be 48.
 */
const styles = StyleSheet.create({
  buttons: { flexDirection: "row", flexWrap: "wrap", gap: 12, paddingHorizontal: 20 },
  sheet: { paddingBottom: 24 },
  closer: { margin: 24, marginBottom: 0 },
  row: {
    marginHorizontal: 24,
    paddingVertical: 12,
    borderBottomWidth: 1,
    borderColor: atomColors.N30Platinum,
  },
});
