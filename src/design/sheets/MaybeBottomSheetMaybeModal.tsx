import { type ReactNode, type Ref, useState } from "react";
import type { StyleProp, ViewStyle } from "react-native";
import { useMediaQueries } from "#/design/text/useMediaQueries";
import { BottomSheet, type SnapPoints } from "./BottomSheet";
import type { SheetHandle } from "./SheetHandle";
import { SmallModal } from "./SmallModal";

interface MaybeBottomSheetMaybeModalProps {
  children: ReactNode;
  bottomSheetOrModalRef?: Ref<SheetHandle>;
  onClose?: () => void;
  /** A press beside the sheet closed it; `onClose` follows. */
  onBottomSheetCancel?: () => void;
  contentContainerStyle?: StyleProp<ViewStyle>;
  contentIsScrollable?: boolean;
  enableDynamicSizing?: boolean;
  /** An empty list gives a sheet exactly as high as its content. */
  snapPoints?: SnapPoints;
}

/** A sheet on phones, a card in the middle of larger screens. */
export function MaybeBottomSheetMaybeModal({
  bottomSheetOrModalRef,
  onBottomSheetCancel,
  contentIsScrollable,
  enableDynamicSizing = true,
  snapPoints,
  ...shared
}: MaybeBottomSheetMaybeModalProps) {
  // Doesn't change when the phone is turned, or typed text would be lost.
  const [isModal] = useState(useMediaQueries().isModalScreen);
  if (isModal) {
    return (
      <SmallModal
        {...shared}
        modalRef={bottomSheetOrModalRef}
        contentIsScrollable={contentIsScrollable}
      />
    );
  }
  return (
    <BottomSheet
      {...shared}
      bottomSheetRef={bottomSheetOrModalRef}
      onCancel={onBottomSheetCancel}
      snapPoints={snapPoints}
      contentIsScrollable={contentIsScrollable}
      enableDynamicSizing={!contentIsScrollable && enableDynamicSizing}
    />
  );
}
