/*
 * Registers a form field with the bottom sheet around it, and draws the plain field where there is
 * no sheet. The input's native tag joins the sheet's set on mounting and becomes the keyboard's
 * target on focus; blur and unmounting clear that target again.
 */
import { useBottomSheetInternal } from "@gorhom/bottom-sheet";
import { useEffect, useRef } from "react";
import { findNodeHandle, type TextInput } from "react-native";
import { AppTextInput, type AppTextInputProps } from "./AppTextInput";

/** An `AppTextInput` that tells the sheet it stands in which field the keyboard serves. */
export function MaybeBottomSheetTextInput(props: AppTextInputProps) {
  // True makes the hook return nothing outside a sheet instead of throwing.
  const sheet = useBottomSheetInternal(true);
  return sheet ? <SheetTextInput {...props} /> : <AppTextInput {...props} />;
}

function SheetTextInput({ textInputRef, onFocus, onBlur, ...props }: AppTextInputProps) {
  const { animatedKeyboardState, textInputNodesRef } = useBottomSheetInternal();
  const ownRef = useRef<TextInput>(null);
  const input = textInputRef ?? ownRef;
  const tag = useRef<number | null>(null);

  const release = () => {
    const state = animatedKeyboardState.get();
    // Another field may have taken over already.
    if (tag.current && state.target === tag.current)
      animatedKeyboardState.set({ ...state, target: undefined });
  };
  // Lets the cleanup below call the current `release` without listing it as a dependency, which
  // would register the field anew after every render.
  const latestRelease = useRef(release);
  useEffect(() => {
    latestRelease.current = release;
  });
  useEffect(() => {
    const inputs = textInputNodesRef.current;
    tag.current = findNodeHandle(input.current);
    if (tag.current) inputs.add(tag.current);
    return () => {
      latestRelease.current();
      if (tag.current) inputs.delete(tag.current);
    };
  }, [input, textInputNodesRef]);

  return (
    <AppTextInput
      {...props}
      textInputRef={input}
      onFocus={(event) => {
        animatedKeyboardState.set({
          ...animatedKeyboardState.get(),
          target: tag.current ?? undefined,
        });
        onFocus?.(event);
      }}
      onBlur={(event) => {
        release();
        onBlur?.(event);
      }}
    />
  );
}
