/** One switch for the whole app. Both resolve with whether the screen now does as asked. */
export type KeepAwake = {
  activate(): Promise<boolean>;
  deactivate(): Promise<boolean>;
};
