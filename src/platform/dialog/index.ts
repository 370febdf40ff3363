/*
 * Offers the host that draws dialogs and the call that queues them.
 */
import { dialogQueue } from "./dialogQueue";
import type { ShowDialog } from "./types";

export { DialogHost } from "./DialogHost";

export const showDialog = ((options) => dialogQueue.add(options)) satisfies ShowDialog;
