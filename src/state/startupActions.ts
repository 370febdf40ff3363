import { createAction } from "@reduxjs/toolkit";

/** The first screen is up and idle: what could wait may start. */
export const startupWarmupRequested = createAction("startup/warmupRequested");
/** A returning user was signed in from stored tokens: organizations and user info are due for a refresh. */
export const postAuthRefreshRequested = createAction("startup/postAuthRefreshRequested");
