// expo-sqlite on a real SQLite, with as many connections as the package opens. A reader can't work beside a writer
// here, so an error that is rare on a phone ("database is locked") occurs each time.
import { mkdirSync } from "node:fs";
import path from "node:path";
import type { Database as Connection, Statement } from "node-sqlite3-wasm";
import { appProcess, expoModule } from "../machine/modules";
import { folders, kept } from "../machine/phone";

type Value = string | number | null | Uint8Array;
type Row = Record<string, Value>;
type Parts = Record<string, Value | boolean>;

/**
 * A hook that `runSync` calls after each statement inside an open transaction. It does nothing
 * until `untilHalfSaved` replaces it.
 */
const saving = kept("saving", () => ({ tell: () => {} }));

/** Resolves when the app has written this many values of a transaction that isn't complete. */
export const untilHalfSaved = (count: number) =>
  new Promise<void>((resolve) => {
    let written = 0;
    // Replaces the hook of an earlier call, whose promise then no longer advances. With a count of
    // 3, the third statement run in a transaction resolves the promise. Later ones change nothing.
    saving.tell = () => {
      written += 1;
      if (written === count) resolve();
    };
  });

/** Without free storage, changes of a database fail. Files can take `bytesForFiles` more. */
export const diskSpace = kept("diskSpace", () => ({ isLeft: true, bytesForFiles: Infinity }));

const refuse = (message: string): never => {
  throw Object.assign(new Error(message), { code: "ERR_INTERNAL_SQLITE_ERROR" });
};

/**
 * Gives errors of SQLite the code and the message prefix that `refuse` and this function add, so
 * callers see one form of error.
 */
function told<T>(work: () => T): T {
  try {
    return work();
  } catch (error) {
    return refuse(`Error code : ${(error as Error).message}`);
  }
}

expoModule("ExpoSQLite", () => {
  const { Database } = machine.require("node-sqlite3-wasm") as typeof import("node-sqlite3-wasm");
  // Every connection opened here, including those that aren't shared, because `closeSync` looks up
  // its own entry to remove it.
  const opened: NativeDatabase[] = [];

  class NativeDatabase extends expo.SharedObject {
    private connection!: Connection;
    /**
     * How many times the app has opened this object. The connection closes when the count reaches
     * 0.
     */
    private users = 1;
    private isClosed = false;

    constructor(
      readonly file: string,
      readonly options: { useNewConnection?: boolean } = {},
    ) {
      super();
      // A connection is shared only if neither side asked for its own: the earlier one must have
      // been opened without `useNewConnection`, and so must this one.
      const shared = opened.find((other) => other.file === file && !other.options.useNewConnection);
      // Returning the earlier object from the constructor makes `new` give that object, and the
      // one just begun is discarded before it has a connection.
      if (shared && !options.useNewConnection) {
        shared.users += 1;
        // oxlint-disable-next-line no-constructor-return -- as the package does
        return shared;
      }
      mkdirSync(path.dirname(file), { recursive: true });
      this.connection = new Database(file);
      opened.push(this);
      // When a process ends, its locks are released and its unfinished transactions are rolled back.
      appProcess().onEnd(() => {
        // The app may have closed the database itself, and a closed connection can't be asked
        // about its transaction.
        if (this.isClosed) return;
        if (this.connection.inTransaction) this.connection.exec("ROLLBACK");
        this.end();
      });
    }

    /**
     * All methods reach the connection through this getter, so use after closing fails with an
     * error of the module.
     */
    get open(): Connection {
      if (this.isClosed) refuse("Access to closed resource");
      return this.connection;
    }
    private end(): void {
      if (!this.isClosed) this.connection.close();
      this.isClosed = true;
    }

    initSync(): void {
      void this.open;
    }
    isInTransactionSync(): boolean {
      return this.open.inTransaction;
    }
    closeSync(): void {
      void this.open;
      // Opened twice, the count is 2: the first close lowers it to 1 and leaves the connection
      // usable, the second closes it.
      this.users -= 1;
      if (this.users > 0) return;
      opened.splice(opened.indexOf(this), 1);
      this.end();
    }
    execSync(source: string): void {
      told(() => this.open.exec(source));
    }
    /**
     * Fills in a statement object that the caller has already created.
     */
    prepareSync(statement: NativeStatement, source: string): void {
      statement.prepared = told(() => this.open.prepare(source));
      // Decides whether `runSync` refuses the statement when no storage is left.
      statement.isWriting = source.startsWith("INSERT");
    }
  }

  class NativeStatement extends expo.SharedObject {
    prepared: Statement | null = null;
    isWriting = false;
    /**
     * The rows not yet read from the last run. It is null before the first run and after a reset,
     * and reading then gives null.
     */
    private rows: Iterator<Row> | null = null;
    private names: string[] = [];

    private get ready(): Statement {
      return this.prepared ?? refuse("Access to closed resource");
    }
    private next(): Value[] | null {
      // Reading a row can run SQL, so errors can occur here and not only when the statement is
      // prepared.
      const row = told(() => this.rows?.next());
      if (!row || row.done) return null;
      this.names = Object.keys(row.value);
      return Object.values(row.value);
    }

    runSync(database: NativeDatabase, values: Parts, blobs: Parts, asArray: boolean) {
      if (this.isWriting && !diskSpace.isLeft) refuse("Error code 13: database or disk is full");
      // Blobs arrive apart from the other values and are merged by key. With `asArray` the keys
      // are positions: { 0: "a", 2: 5 } and { 1: bytes } become ["a", bytes, 5].
      const all = { ...values, ...blobs } as Row;
      const bound = asArray
        ? Object.entries(all)
            .sort(([a], [b]) => Number(a) - Number(b))
            .map(([, value]) => value)
        : all;
      this.rows = this.ready.iterate(bound) as Iterator<Row>;
      // Taking the first row makes the statement run, so this must come before `changes()` is
      // asked below. The row is returned to the caller, since the iterator won't give it again.
      const firstRowValues = this.next() ?? [];
      // SQLite keeps both values per connection, so `database` must be the one that prepared this
      // statement.
      const [result] = database.open.all(
        "SELECT changes() AS changes, last_insert_rowid() AS id",
      ) as Row[];
      if (database.open.inTransaction) saving.tell();
      return { lastInsertRowId: result?.id, changes: result?.changes, firstRowValues };
    }
    stepSync(): Value[] | null {
      return this.next();
    }
    /**
     * Gives the rows after those already read. Of three rows, `runSync` has returned the first and
     * this returns two.
     */
    getAllSync(): Value[][] {
      const all: Value[][] = [];
      for (let row = this.next(); row; row = this.next()) all.push(row);
      return all;
    }
    resetSync(): void {
      this.rows = null;
    }
    getColumnNamesSync(): string[] {
      return this.names;
    }
    finalizeSync(): void {
      // Finalizing a second time fails in `ready`, because the field is null by then.
      this.ready.finalize();
      this.prepared = null;
    }
  }

  /** The asynchronous variant of each method, which runs on another thread than the app's. */
  for (const { prototype } of [NativeDatabase, NativeStatement])
    for (const name of Object.getOwnPropertyNames(prototype).filter((own) =>
      own.endsWith("Sync"),
    )) {
      // Taken when the module is set up, so calls stay tied to the process that loaded it, even if
      // another has started since.
      const process = appProcess();
      Object.defineProperty(prototype, name.replace(/Sync$/, "Async"), {
        // A method and not an arrow function, because `this` must be the database or statement it
        // is called on.
        value(this: Record<string, (...args: unknown[]) => unknown>, ...args: unknown[]) {
          const work = new Promise((resolve, reject) => {
            setImmediate(() => {
              // The process can end between the call and this moment. The work is then left undone
              // and its promise stays pending.
              if (!process.isAlive) return;
              try {
                resolve(this[name]?.(...args));
              } catch (error) {
                reject(error);
              }
            });
          });
          return process.whileAlive(work);
        },
      });
    }

  return {
    NativeDatabase,
    NativeStatement,
    NativeSession: expo.SharedObject,
    defaultDatabaseDirectory: folders.databases,
    bundledExtensions: {},
    ensureDatabasePathExistsSync: (file: string) =>
      void mkdirSync(path.dirname(file), { recursive: true }),
    ensureDatabasePathExistsAsync: async (file: string) =>
      void mkdirSync(path.dirname(file), { recursive: true }),
  };
});
