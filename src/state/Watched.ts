// It stands lower, because the dialogs are watched too.
export { useWatched, Watched, type Watchable } from "#/platform/Watched";
