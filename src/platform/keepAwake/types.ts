/** One switch for the whole app. Both resolve with whether it worked. */
export type KeepAwake = {
  activate(): Promise<boolean>;
  deactivate(): Promise<boolean>;
};
