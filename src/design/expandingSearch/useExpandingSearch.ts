/*
 * Runs the search through its phases and owns the progress value that the screen animates with.
 * onSearch stores the origin and asks for opening, close asks for closing, and an effect on isOpen
 * plays the animation and settles the phase when it ends. Refs hold what callbacks must read at
 * once, without waiting for a render.
 */
import { useNavigation } from "@react-navigation/native";
import { type RefObject, useCallback, useEffect, useRef, useState } from "react";
import type { TextInput, View } from "react-native";
import { cancelAnimation, Easing, useSharedValue, withTiming } from "react-native-reanimated";
import { scheduleOnRN } from "react-native-worklets";
import { useKeyboardPreparation } from "#/design/tabbar/useKeyboardPreparation";
import { keyboard } from "#/platform/keyboard";
import type { AppNavigation } from "#/routes/params";
import { selectAccessibilityReduceMotion } from "#/state/accessibilitySection";
import { useAppSelector } from "#/state/storeAccess";
import type { SearchOrigin } from "./searchOrigin";

const expandingSearchAnimationDurations = { openMs: 220, closeMs: 220 };

/**
 * The phases go round in this order, but a press while closing leads back to opening, and a close
 * while opening leads straight to closing.
 */
type Phase = "closed" | "opening" | "open" | "closing";

interface SearchFrame {
  shell: RefObject<View | null>;
  input: RefObject<TextInput | null>;
}

/** Opens and closes the search, and knows what it grew from. */
export function useExpandingSearch({ shell, input }: SearchFrame) {
  const navigation = useNavigation<AppNavigation>();
  const { prepareForKeyboard, cancelKeyboardPreparation } = useKeyboardPreparation();
  const reduceMotion = useAppSelector(selectAccessibilityReduceMotion);
  const progress = useSharedValue(0);
  const [phase, setPhase] = useState<Phase>("closed");
  const [query, setQuery] = useState("");
  const [origin, setOrigin] = useState<SearchOrigin>();
  const [lockedHeight, setLockedHeight] = useState<number>();
  const bodyHeight = useRef(0);
  // True from the start of opening until the closing animation has ended, so it also covers the
  // time when isOpen is already false.
  const isEngaged = useRef(false);
  const isOpen = phase === "opening" || phase === "open";

  const onSearch = useCallback(
    (asked: SearchOrigin) => {
      const open = () => {
        if (!navigation.isFocused()) return;
        prepareForKeyboard();
        // An open search must stay open: isOpen wouldn't change, so the effect wouldn't run again
        // to end a new opening phase.
        setPhase((now) => (now === "open" ? now : "opening"));
      };
      // While engaged, the body is shifted and locked, so the first origin and height stay in use.
      if (isEngaged.current) return open();
      shell.current?.measureInWindow((x, y) => {
        // The measurement answers later, and the screen may have lost the focus by then.
        if (!navigation.isFocused()) return;
        const { pill, panelBottom } = asked;
        setOrigin({
          ...asked,
          pill: { ...pill, x: pill.x - x, y: pill.y - y },
          panelBottom: panelBottom - y,
        });
        // A height of 0 means that no layout has been reported, and locking to it would collapse
        // the body.
        setLockedHeight(bodyHeight.current || undefined);
        open();
      });
    },
    [navigation, prepareForKeyboard, shell],
  );

  // The part of origin.pill.y that comes from an earlier close. With the pill at 200 and an offset
  // of 30 it moves to 230. If the search is reopened before it has closed and the next offset is
  // 10, the result is 230 - 30 + 10 = 210, not 240.
  const exitOffset = useRef(0);
  const close = () => {
    if (phase === "open" && origin) {
      const offset = origin.getExitOffset?.() ?? 0;
      const y = origin.pill.y - exitOffset.current + offset;
      exitOffset.current = offset;
      if (y !== origin.pill.y) setOrigin({ ...origin, pill: { ...origin.pill, y } });
    }
    setPhase((now) => (now === "closed" ? now : "closing"));
  };

  useEffect(() => {
    // Keeps the first mount from running the closing steps, which would dismiss a keyboard that
    // belongs to something else.
    if (!isOpen && !isEngaged.current) return;
    isEngaged.current = true;
    // A finish already scheduled from the animation can still arrive after the direction has
    // changed. This flag makes it do nothing.
    let isCurrent = true;
    const finish = () => {
      if (!isCurrent) return;
      isEngaged.current = isOpen;
      setPhase(isOpen ? "open" : "closed");
      if (isOpen) {
        if (navigation.isFocused()) input.current?.focus();
        return;
      }
      exitOffset.current = 0;
      keyboard.dismiss();
      cancelKeyboardPreparation();
      setQuery("");
      // With the keyboard still up, the lock stays until the onDidHide listener below releases it,
      // so the body doesn't jump to the smaller space.
      if (!keyboard.isVisible()) setLockedHeight(undefined);
    };
    const goal = isOpen ? 1 : 0;
    if (reduceMotion) {
      progress.set(goal);
      finish();
    } else {
      const { openMs, closeMs } = expandingSearchAnimationDurations;
      const timing = { duration: isOpen ? openMs : closeMs, easing: Easing.out(Easing.cubic) };
      // A cancelled animation reports finished as false, so only a completed run settles the
      // phase. A reversed one starts from the value reached so far.
      progress.set(
        withTiming(goal, timing, (finished) => {
          "worklet";
          if (finished) scheduleOnRN(finish);
        }),
      );
    }
    return () => {
      isCurrent = false;
      cancelAnimation(progress);
    };
  }, [isOpen, reduceMotion, progress, navigation, input, cancelKeyboardPreparation]);

  useEffect(
    () =>
      keyboard.subscribe({
        onDidHide: () => {
          if (!isEngaged.current) setLockedHeight(undefined);
        },
      }),
    [],
  );
  // Leaving the screen ends the keyboard preparation even if the search stays open.
  useEffect(
    () => navigation.addListener("blur", cancelKeyboardPreparation),
    [navigation, cancelKeyboardPreparation],
  );

  return {
    progress,
    isOpen,
    isActive: phase !== "closed",
    isTransitioning: phase === "opening" || phase === "closing",
    query,
    setQuery,
    origin,
    lockedHeight,
    onSearch,
    close,
    /** Without the blank space added to it. */
    setBodyHeight: (height: number) => {
      bodyHeight.current = height;
    },
  };
}
