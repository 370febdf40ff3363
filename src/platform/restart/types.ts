/** Restarts the app, which then reads what is stored. */
export type Restart = () => void;
