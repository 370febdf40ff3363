import { press, startApp, type } from "./app";

/** Starts the app on a new phone and signs in a sample user, by whom the hands-free conversation may be used. */
export async function signIn(): Promise<void> {
  await startApp();
  await press("Sign in");
  await type(/email/i, "bo@clinic.example");
  await press("Continue");
  await type(/password/i, "test1234");
  await press("Sign in");
}
