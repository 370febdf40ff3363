import { createAction } from "@reduxjs/toolkit";

/** Starts work that can wait until the first screen is drawn and idle. */
export const startupWarmupRequested = createAction("startup/warmupRequested");
/** Refreshes organizations and user info after a returning user was signed in by stored tokens. */
export const postAuthRefreshRequested = createAction("startup/postAuthRefreshRequested");
