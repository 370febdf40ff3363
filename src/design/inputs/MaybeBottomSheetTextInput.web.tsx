/** Sheets in the browser need no help with the keyboard. */
export { AppTextInput as MaybeBottomSheetTextInput } from "./AppTextInput";
