/** What the owner of a sheet or modal holds. */
export interface SheetHandle {
  /** Slides or fades it out; `onClose` follows. */
  close: () => void;
}
