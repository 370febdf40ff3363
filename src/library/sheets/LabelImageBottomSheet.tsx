/*
 * Shows the first picture stored for the phrase named in the app state, and renders nothing when
 * there is none. The picture sits in a box derived from the window, drawn by SvgImage for
 * addresses ending in ".svg" and by Image for others. Both report a failed load to the same
 * handler, which closes the sheet and alerts the user.
 */
import { useRef } from "react";
import { Image, StyleSheet, View } from "react-native";
import { BottomSheetOrModalTitleRow } from "#/design/headers/BottomSheetOrModalTitleRow";
import { rescale } from "#/design/images/rescale";
import { SvgImage } from "#/design/images/SvgImage";
import { BottomSheet, type SnapPoints } from "#/design/sheets/BottomSheet";
import type { SheetHandle } from "#/design/sheets/SheetHandle";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { useAppDispatch, useAppSelector } from "#/state/storeAccess";
import { closeLabelImageBottomSheet, selectLabelImageBottomSheet } from "#/state/uiSection";
import { useAppText } from "#/texts/appText";
import { alertGeneral } from "#/texts/generalAlert";
import { selectLabelImages } from "#/texts/labelImagesSection";
import { usePhraseSourceTranslation } from "./usePhraseSourceTranslation";

const heights: SnapPoints = ["90%"];

/** The global sheet that shows a phrase's picture. */
export function LabelImageBottomSheet() {
  const dispatch = useAppDispatch();
  const sheet = useRef<SheetHandle>(null);
  const { phraseId } = useAppSelector(selectLabelImageBottomSheet);
  // A missing map, a phrase without an entry and an empty list all end as undefined here, so one
  // check further down covers them.
  const image = useAppSelector((state) => selectLabelImages(state)?.[phraseId ?? ""]?.[0]);
  const description = usePhraseSourceTranslation(phraseId);
  const { width, height } = useMediaQueries();
  const title = useAppText("imageSupport_title");
  // This return has to stay below the hooks, which React needs to run in the same order whether or
  // not there is a picture.
  if (!image) return null;

  // The limits are shares of the window: at 400 by 800 they are 320 wide and 560 high. The
  // picture's own size is not an input, so "contain" has to fit it into the box without
  // distortion.
  const box = rescale({ width, height }, 0.8 * width, 0.7 * height);
  const close = () => sheet.current?.close();
  const fail = () => {
    close();
    void alertGeneral();
  };
  return (
    <BottomSheet
      bottomSheetRef={sheet}
      snapPoints={heights}
      onClose={() => dispatch(closeLabelImageBottomSheet())}
    >
      <BottomSheetOrModalTitleRow title={title} onCancelPress={close} />
      <View role="img" aria-label={description} style={styles.picture}>
        {image.endsWith(".svg") ? (
          <SvgImage uri={image} {...box} onError={fail} />
        ) : (
          <Image source={{ uri: image }} style={box} resizeMode="contain" onError={fail} />
        )}
      </View>
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ picture: { alignItems: "center" } });
