const underWay = new Set<IDBTransaction>();
let isLeaving = false;

const beginAnew = () => location.reload();

function abort(transaction: IDBTransaction): void {
  try {
    transaction.abort();
    window.addEventListener("pageshow", beginAnew, { once: true });
  } catch {
    // Already committed.
  }
}

/**
 * Aborts transactions when the user leaves the page. Safari freezes the page in case the user returns, and its open
 * reads then block every later page from writing: those stay empty, or seem signed out. A page that returns without its
 * reads reloads.
 */
function onLeave(): void {
  underWay.forEach(abort);
  // Other listeners save their data during this event, and may have to read for it.
  isLeaving = true;
  setTimeout(() => (isLeaving = false));
}
// Unit tests run without a page.
if (typeof window !== "undefined") window.addEventListener("pagehide", onLeave);

export function endWithPage(database: IDBDatabase): void {
  database.transaction = (...given) => {
    const transaction = IDBDatabase.prototype.transaction.apply(database, given);
    underWay.add(transaction);
    for (const end of ["complete", "abort"])
      transaction.addEventListener(end, () => underWay.delete(transaction));
    // A transaction that only writes has been committed by then.
    if (isLeaving) queueMicrotask(() => abort(transaction));
    return transaction;
  };
}
