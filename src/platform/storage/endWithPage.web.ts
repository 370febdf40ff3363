const underWay = new Set<IDBTransaction>();
let isLeaving = false;

const beginAnew = () => location.reload();

function letGo(transaction: IDBTransaction): void {
  try {
    transaction.abort();
    window.addEventListener("pageshow", beginAnew, { once: true });
  } catch {
    // What was committed ends by itself.
  }
}

/**
 * Safari freezes a page that is left, in case that somebody comes back, and what it was reading then keeps every later
 * page from writing: those stay empty, or take their user for a stranger. A page that comes back without what it was
 * reading begins anew.
 */
function onLeave(): void {
  underWay.forEach(letGo);
  // Others save what they have at this very moment, and may read for it.
  isLeaving = true;
  setTimeout(() => (isLeaving = false));
}
// Rules are tested without a page.
if (typeof window !== "undefined") window.addEventListener("pagehide", onLeave);

export function endWithPage(database: IDBDatabase): void {
  database.transaction = (...given) => {
    const transaction = IDBDatabase.prototype.transaction.apply(database, given);
    underWay.add(transaction);
    for (const end of ["complete", "abort"])
      transaction.addEventListener(end, () => underWay.delete(transaction));
    // Whoever only writes has committed it by then.
    if (isLeaving) queueMicrotask(() => letGo(transaction));
    return transaction;
  };
}
