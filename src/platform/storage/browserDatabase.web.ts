import { openDB, unwrap, type DBSchema, type IDBPDatabase } from "idb";
import { endWithPage } from "./endWithPage";

/** Some browsers occasionally neither open a database nor report an error. */
const LONGEST_OPENING_MS = 8000;

interface Opening<Schema extends DBSchema> {
  database: Promise<IDBPDatabase<Schema>>;
  tooLate: Promise<never>;
}

/** Opens one connection for the page. After a failure, or when the browser closed it, the next use opens a new one. */
export function browserDatabase<Schema extends DBSchema>(
  name: string,
  create: (database: IDBPDatabase<Schema>) => void,
  prepare: (database: IDBPDatabase<Schema>) => Promise<void> | void,
): () => Promise<IDBPDatabase<Schema>> {
  let opening: Opening<Schema> | null = null;
  const forget = () => {
    opening = null;
  };

  async function connect() {
    const database = await openDB<Schema>(name, 1, {
      upgrade: (fresh) => create(fresh),
      blocking: (_current, _wanted, event) => {
        forget();
        (event.target as IDBDatabase).close();
      },
      terminated: forget,
    });
    endWithPage(unwrap(database));
    await prepare(database);
    return database;
  }

  function open(): Opening<Schema> {
    const database = connect();
    database.catch(forget);
    const tooLate = new Promise<never>((_, reject) => {
      setTimeout(() => reject(new Error("The database doesn't open")), LONGEST_OPENING_MS);
    });
    tooLate.catch(() => undefined);
    return { database, tooLate };
  }

  return () => {
    opening ??= open();
    // A connection is used even if it opened late.
    return Promise.race([opening.database, opening.tooLate]);
  };
}
