const underWay = new Set<IDBTransaction>();

/** Gives whether it could still be: one that was committed ends by itself. */
function abort(transaction: IDBTransaction): boolean {
  try {
    transaction.abort();
    return true;
  } catch {
    return false;
  }
}

/**
 * Safari freezes a page that is left, in case that somebody comes back, and what it was reading then keeps every later
 * page from writing: those stay empty, or take their user for a stranger. A page that comes back without what it was
 * reading begins anew.
 */
function onLeave(): void {
  const wasBusy = [...underWay].map(abort).includes(true);
  if (wasBusy) window.addEventListener("pageshow", () => location.reload(), { once: true });
}
// Rules are tested without a page.
if (typeof window !== "undefined") window.addEventListener("pagehide", onLeave);

export function endWithPage(database: IDBDatabase): void {
  database.transaction = (...given) => {
    const transaction = IDBDatabase.prototype.transaction.apply(database, given);
    underWay.add(transaction);
    for (const end of ["complete", "abort"])
      transaction.addEventListener(end, () => underWay.delete(transaction));
    return transaction;
  };
}
