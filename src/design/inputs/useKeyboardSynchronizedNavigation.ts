/*
 * Orders navigation, keyboard and focus for a screen with one text input. Going back on iOS is
 * stopped in `beforeRemove`, the keyboard is dismissed, and the same action is dispatched again
 * once it hides. Callers can send their own navigation through `runWhenKeyboardIsHidden`, and call
 * `beginSubmitNavigation` before leaving by a submit. Both share refs with the listeners, so a
 * change takes effect without a new render.
 */
import type { NavigationProp, ParamListBase } from "@react-navigation/native";
import { type RefObject, useCallback, useEffect, useRef } from "react";
import { Keyboard, type TextInput } from "react-native";
import { target } from "#/platform/target";

/**
 * Upper limit of the wait, in case no hide event comes.
 */
const LONGEST_WAIT_MS = 250;
const isIos = target === "ios";

interface KeyboardSynchronizedNavigation {
  navigation: Pick<NavigationProp<ParamListBase>, "addListener" | "dispatch" | "isFocused">;
  textInputRef: RefObject<TextInput | null>;
  /** Whether the text input gets the focus once the screen has come in. */
  shouldAutoFocusOnTransition?: boolean;
}

/** On iOS a screen that leaves under an open keyboard jumps: going back waits until the keyboard has gone. */
export function useKeyboardSynchronizedNavigation({
  navigation,
  textInputRef,
  shouldAutoFocusOnTransition = true,
}: KeyboardSynchronizedNavigation) {
  // While this is true, `beforeRemove` lets the screen go and no automatic focus happens. It is
  // reset when the screen gets the focus again.
  const isSubmitting = useRef(false);
  // Ends the current wait without running its action; does nothing if there is none.
  const endWait = useRef(() => {});
  const focusFrame = useRef<number>(undefined);

  const cancelFocus = useCallback(() => {
    if (focusFrame.current !== undefined) cancelAnimationFrame(focusFrame.current);
    focusFrame.current = undefined;
  }, []);

  const isKeyboardUp = useCallback(
    () => Keyboard.isVisible() || (textInputRef.current?.isFocused() ?? false),
    [textInputRef],
  );

  const runWhenKeyboardIsHidden = useCallback(
    (action: () => void) => {
      // Only one wait exists at a time: a new call drops the action of the earlier one.
      endWait.current();
      if (!isIos || !isKeyboardUp()) {
        action();
        return;
      }
      const end = () => {
        for (const listener of listeners) listener.remove();
        clearTimeout(timer);
        endWait.current = () => {};
      };
      // Cleans up before acting, so that the second hide event or the timer can't run the action
      // again.
      const run = () => {
        end();
        action();
      };
      const listeners = [
        Keyboard.addListener("keyboardWillHide", run),
        Keyboard.addListener("keyboardDidHide", run),
      ];
      const timer = setTimeout(run, LONGEST_WAIT_MS);
      // Must be set before `dismiss`, as must the listeners, so that no hide event is missed.
      endWait.current = end;
      Keyboard.dismiss();
    },
    [isKeyboardUp],
  );

  // Returns true for the first call only, until the screen is focused again: a double tap on
  // submit navigates once.
  const beginSubmitNavigation = useCallback((): boolean => {
    if (isSubmitting.current) return false;
    isSubmitting.current = true;
    cancelFocus();
    textInputRef.current?.blur();
    return true;
  }, [cancelFocus, textInputRef]);

  useEffect(
    () =>
      navigation.addListener("focus", () => {
        isSubmitting.current = false;
      }),
    [navigation],
  );

  useEffect(() => {
    if (!isIos) return undefined;
    // `dispatch` fires `beforeRemove` again, perhaps with the keyboard still up. This flag lets
    // that second pass through instead of stopping it too.
    let isReplaying = false;
    let isPending = false;
    return navigation.addListener("beforeRemove", (event) => {
      const { action } = event.data;
      const isBack = action.type === "GO_BACK" || action.type === "POP";
      if (isReplaying || isSubmitting.current || !isBack || !isKeyboardUp()) return;
      event.preventDefault();
      // Further back presses during the wait are stopped as well, but start no second wait.
      if (isPending) return;
      isPending = true;
      textInputRef.current?.blur();
      runWhenKeyboardIsHidden(() => {
        isReplaying = true;
        navigation.dispatch(action);
        requestAnimationFrame(() => {
          isReplaying = false;
          isPending = false;
        });
      });
    });
  }, [navigation, textInputRef, isKeyboardUp, runWhenKeyboardIsHidden]);

  useEffect(() => {
    if (!isIos || !shouldAutoFocusOnTransition) return undefined;
    // The stack tells the end of its transitions, which the common type of all navigators doesn't know.
    const addListener = navigation.addListener as unknown as (
      type: "transitionEnd",
      listener: (event: { data: { closing: boolean } }) => void,
    ) => () => void;
    const endTransitions = addListener("transitionEnd", ({ data }) => {
      if (data.closing || isSubmitting.current || !navigation.isFocused()) return;
      cancelFocus();
      // Waits one frame and asks again, since a submit may begin in between.
      focusFrame.current = requestAnimationFrame(() => {
        if (!isSubmitting.current) textInputRef.current?.focus();
      });
    });
    const endBlur = navigation.addListener("blur", () => {
      cancelFocus();
      endWait.current();
    });
    return () => {
      endTransitions();
      endBlur();
    };
  }, [navigation, textInputRef, shouldAutoFocusOnTransition, cancelFocus]);

  // On unmounting, neither a late focus nor a waiting action may run.
  useEffect(
    () => () => {
      cancelFocus();
      endWait.current();
    },
    [cancelFocus],
  );

  return { runWhenKeyboardIsHidden, beginSubmitNavigation };
}
