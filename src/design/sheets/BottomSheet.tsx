/*
 * Shows its children in a sheet that slides in from below, on top of the platform's sheet library.
 * Requests to close come from the owner's handle, the back key or a press on the backdrop, and
 * meet in `close`, which starts the slide or reports at once. The end of the slide, or a timer if
 * that end isn't told, leads to `reportClose`, which calls the owner at most once per mount. A ref
 * shared by these functions remembers whether the sheet has moved, was cancelled or has closed.
 */
import PlatformSheet, { BottomSheetScrollView as SheetScrollView } from "@gorhom/bottom-sheet";
import {
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
  type ComponentProps,
  type ContextType,
  type ReactNode,
  type Ref,
} from "react";
import { ScrollView, StyleSheet, View, type StyleProp, type ViewStyle } from "react-native";
import { Easing, useReducedMotion } from "react-native-reanimated";
import { useSafeAreaInsets } from "react-native-safe-area-context";
import { isPhone, isWebBuild } from "#/platform/target";
import { useBackPress } from "#/design/overlays/useBackPress";
import { useFocusInside } from "#/design/overlays/useFocusInside";
import { atomColors } from "#/design/tokens/atomColors";
import { atomShadows } from "#/design/tokens/atomShadows";
import { BottomSheetHandleSpacer } from "./BottomSheetHandleSpacer";
import { SheetScroll } from "./BottomSheetScrollView";
import { SheetBackdrop, SheetCancelContext } from "./SheetBackdrop";
import type { SheetHandle } from "./SheetHandle";

export type SnapPoints = (string | number)[];

export interface BottomSheetProps {
  children: ReactNode;
  /** Called after the sheet has closed, for any reason. The owner then unmounts it. */
  onClose?: () => void;
  /** Called before `onClose` when a press beside the sheet closed it. */
  onCancel?: () => void;
  bottomSheetRef?: Ref<SheetHandle>;
  /**
   * When false, back key, pull and press beside the sheet don't close it; the handle still does.
   */
  dismissible?: boolean;
  style?: StyleProp<ViewStyle>;
  snapPoints?: SnapPoints;
  topInset?: number;
  /**
   * Null is passed on as it is; leaving it out gives the empty spacer.
   */
  handleComponent?: (() => ReactNode) | null;
  contentContainerStyle?: StyleProp<ViewStyle>;
  /** Adds a resting height: that of the content. */
  enableDynamicSizing?: boolean;
  /** The children are a `BottomSheetScrollView`. */
  contentIsScrollable?: boolean;
}

type ScrollProps = ComponentProps<typeof SheetScrollView>;

/**
 * Reaches a `BottomSheetScrollView` at any depth through the context. Defined outside the
 * component, so the context value stays the same and its readers aren't redrawn for it.
 */
const renderScroll: ContextType<typeof SheetScroll> = (props) =>
  isWebBuild ? <ScrollView {...props} /> : <SheetScrollView {...(props as ScrollProps)} />;

/**
 * One shared array, so that the default doesn't look like a change of snap points on each render.
 */
const threeQuarters: SnapPoints = ["75%"];

/** Stays free above a sheet that is sized by its content, so that one can press beside it. */
const FREE_ABOVE = 48;

/**
 * The duration must stay below `LONGEST_CLOSE_MS`, or the timer would report a close while the
 * sheet is still sliding.
 */
const slide = { duration: 280, easing: Easing.out(Easing.cubic) };

/** More than a sheet takes to slide out. */
const LONGEST_CLOSE_MS = 800;

export function BottomSheet({
  children,
  onClose,
  onCancel,
  bottomSheetRef,
  dismissible = true,
  style,
  snapPoints = threeQuarters,
  topInset,
  handleComponent = BottomSheetHandleSpacer,
  contentContainerStyle,
  enableDynamicSizing = false,
  contentIsScrollable = false,
}: BottomSheetProps) {
  const insets = useSafeAreaInsets();
  const reducedMotion = useReducedMotion();
  const layer = useRef<View>(null);
  const sheet = useRef<PlatformSheet>(null);
  // A ref, because callbacks from different renders must see the same current values and no redraw
  // depends on them.
  const state = useRef({ isSliding: false, isCancelled: false, isClosed: false });
  // Unknown until the first layout; until then the content's height gets no limit from here. With
  // a height of 780 and no top inset the limit is 780 - 0 - 48 = 732.
  const [layerHeight, setLayerHeight] = useState<number>();
  const closeLimit = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Reached from the sheet's own `onClose`, from the timer and directly from `close`. Whichever
  // comes first wins, and the others return at `isClosed`.
  const reportClose = () => {
    clearTimeout(closeLimit.current);
    if (state.current.isClosed) return;
    const { isCancelled } = state.current;
    // Set before the callbacks run: if one of them calls `close` again, it finds the sheet closed
    // and nothing is told twice.
    state.current = { isSliding: false, isCancelled: false, isClosed: true };
    if (isCancelled) onCancel?.();
    // Skipped only after a cancel where both props are the same function, which has then just been
    // called.
    if (!isCancelled || onClose !== onCancel) onClose?.();
  };

  const close = () => {
    // A sheet that has not begun to slide in can't slide out.
    if (state.current.isSliding) sheet.current?.close();
    else reportClose();
  };

  /** A close that is overtaken by a change of size is never reported by the sheet itself. */
  const watchClose = (_from: number, to: number) => {
    // Set by the first animation, also the one that slides in, and kept until the close is
    // reported.
    state.current.isSliding = true;
    // A new animation ends the wait of the one before. Towards a resting height no timer starts,
    // so a sheet that stays open isn't reported as closed.
    clearTimeout(closeLimit.current);
    // -1 is the library's index for a closed sheet.
    if (to === -1) closeLimit.current = setTimeout(reportClose, LONGEST_CLOSE_MS);
  };
  // Without this the timer could call an owner that has already unmounted the sheet.
  useEffect(() => () => clearTimeout(closeLimit.current), []);

  // Renewed on each render, so the handle closes with the callbacks of the latest one.
  useImperativeHandle(bottomSheetRef, () => ({ close }));
  useFocusInside(layer);
  // Doesn't mark a cancel, so the owner hears `onClose` alone.
  useBackPress(() => {
    close();
    return true;
  }, dismissible);

  const cancel = () => {
    // Has to come before `close`, which may report at once and reads the mark there.
    state.current.isCancelled = true;
    close();
  };

  // Without any resting height the sheet would never show.
  const sizedByContent = enableDynamicSizing || snapPoints.length === 0;
  const padding = isPhone && insets.bottom > 0 && { paddingBottom: insets.bottom };
  // A given 0 counts; the safe area is used only when no inset is passed.
  const top = topInset ?? insets.top;

  // The layer itself lets touches through, while the backdrop and the sheet in it take them.
  // `accessible` is off so that screen readers reach the single elements inside rather than the
  // sheet as one.
  return (
    <View
      ref={layer}
      role="dialog"
      aria-modal
      accessibilityViewIsModal
      tabIndex={-1}
      onLayout={(event) => setLayerHeight(event.nativeEvent.layout.height)}
      style={[StyleSheet.absoluteFill, styles.layer]}
    >
      <SheetCancelContext value={dismissible ? cancel : undefined}>
        <SheetScroll value={renderScroll}>
          <PlatformSheet
            ref={sheet}
            accessible={false}
            accessibilityRole={null}
            accessibilityLabel={null}
            animateOnMount={!(isWebBuild && reducedMotion)}
            animationConfigs={slide}
            snapPoints={snapPoints}
            enableDynamicSizing={sizedByContent}
            maxDynamicContentSize={layerHeight && layerHeight - top - FREE_ABOVE}
            topInset={top}
            enableHandlePanningGesture={false}
            enableContentPanningGesture={dismissible}
            enablePanDownToClose={dismissible && !isWebBuild}
            keyboardBlurBehavior="restore"
            handleComponent={handleComponent}
            backdropComponent={SheetBackdrop}
            backgroundComponent={SheetSurface}
            style={[isWebBuild && styles.webWidth, StyleSheet.flatten(style)]}
            onAnimate={watchClose}
            onClose={reportClose}
          >
            {contentIsScrollable ? (
              children
            ) : sizedByContent ? (
              // Scrolls where large type makes the content higher than the screen.
              <SheetScrollView
                bounces={false}
                keyboardShouldPersistTaps="handled"
                contentContainerStyle={StyleSheet.flatten([padding, contentContainerStyle])}
              >
                {children}
              </SheetScrollView>
            ) : (
              <View style={[styles.frame, padding, contentContainerStyle]}>{children}</View>
            )}
          </PlatformSheet>
        </SheetScroll>
      </SheetCancelContext>
    </View>
  );
}

/**
 * The library's style places the surface; the own one comes later and wins where both set a value.
 */
function SheetSurface({ style }: { style?: StyleProp<ViewStyle> }) {
  return <View style={[style, styles.surface]} />;
}

const styles = StyleSheet.create({
  layer: { pointerEvents: "box-none" },
  webWidth: { width: "100%", maxWidth: 730, marginHorizontal: "auto" },
  frame: { flex: 1 },
  surface: {
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    backgroundColor: atomColors.N10White,
    ...atomShadows.eight,
  },
});
