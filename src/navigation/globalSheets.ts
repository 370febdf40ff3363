import type { GlobalSheetViews } from "#/design/sheets/BottomSheets";

/** The sheets that any screen may open, by name; each is fetched when first opened: `lazy(() => import("…"))`. */
export const sheets: GlobalSheetViews = {};
