export type DialogButton = {
  text: string;
  style?: "default" | "cancel" | "destructive";
  onPress?: () => void;
};

export type DialogOptions = {
  title: string;
  message?: string;
  /** One button "OK" when none are given. */
  buttons?: DialogButton[];
  /** Closes without a button too: back button, Escape, a tap beside it. */
  cancelable?: boolean;
  /** Called when it was closed without a button. */
  onDismiss?: () => void;
};

export interface DialogHostProps {
  /** How much larger than usual the user wants to read. */
  textScale?: number;
}

/** Dialogs wait for each other: one is shown at a time, in the order asked for. */
export type ShowDialog = (options: DialogOptions) => void;
