import { press, startApp, type } from "./app";

/** A user with the right to hands-free conversations. */
const sampleUser = "bo@clinic.example";

export async function typeSignIn(user = sampleUser): Promise<void> {
  await press("Sign in");
  await type(/email/i, user);
  await press("Continue");
  await type(/password/i, "test1234");
  await press("Sign in");
}

/** Starts the app on a new phone and signs in a sample user. */
export async function signIn(): Promise<void> {
  await startApp();
  await typeSignIn();
}
