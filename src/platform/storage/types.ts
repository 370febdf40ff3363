/** A text to store under a key, or null for none. */
export type Changes = Record<string, string | null>;

/** Texts by key, kept over restarts. All methods reject when they fail. */
export type KeyValueStorage = {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  /**
   * All texts whose keys begin with `prefix`, except those that begin with one of `without`, which begin with it, too.
   */
  getStarting(prefix: string, without?: string[]): Promise<Record<string, string>>;
  /** Stores all entries or none. */
  setMany(entries: Record<string, string>): Promise<void>;
  /** Like `setMany`, for when the app may end at any moment: the next start finishes the writing. */
  setManyBeforeEnd(entries: Record<string, string>): Promise<void>;
  /**
   * Passes the texts whose keys begin with one of `prefixes` to `decide`, and makes all changes it returns or none.
   * Nothing else can write in between, not even another tab.
   */
  update(prefixes: string[], decide: (texts: Record<string, string>) => Changes): Promise<void>;
  /** Removes all keys or none. */
  removeMany(keys: string[]): Promise<void>;
  keys(): Promise<string[]>;
};

/**
 * For tokens and roles. Phones use their protected store, browsers the same database as for the rest. Values that the
 * device fails to store apply until the app is closed.
 */
export type SecureStorage = Pick<KeyValueStorage, "getItem" | "setItem" | "removeMany">;
