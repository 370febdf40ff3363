/** Begins the app anew with what the device holds now. */
export type Restart = () => void;
