/** A text to store under a key, or null for none. */
export type Changes = Record<string, string | null>;

/** Texts by key, kept over restarts. Every operation rejects when it could not be done. */
export type KeyValueStorage = {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  /** All texts whose keys begin with `prefix`, but with none of `without`, which begin with it too. */
  getStarting(prefix: string, without?: string[]): Promise<Record<string, string>>;
  /** All entries are stored, or none. */
  setMany(entries: Record<string, string>): Promise<void>;
  /** The same for when the app may end at any moment: what it didn't finish is finished at the next start. */
  setManyBeforeEnd(entries: Record<string, string>): Promise<void>;
  /**
   * Decides by the texts whose keys begin with any of `prefixes`, as they are at that moment, and makes all changes or
   * none. Nobody writes in between, in no other tab either.
   */
  update(prefixes: string[], decide: (texts: Record<string, string>) => Changes): Promise<void>;
  /** All keys are removed, or none. */
  removeMany(keys: string[]): Promise<void>;
  keys(): Promise<string[]>;
};

/**
 * For tokens and roles: the phone's protected store; in the browser the same place as the rest. What the device refuses
 * counts all the same, as long as the app is open.
 */
export type SecureStorage = Pick<KeyValueStorage, "getItem" | "setItem" | "removeMany">;
