/*
 * Starts the local server from environment variables, and ends the process with a printed sentence
 * if a number is invalid or the start fails. Numbers are checked before the server starts; once it
 * runs, SIGINT and SIGTERM close it. `GUIDE` holds the app's address and also turns on the
 * printing of codes.
 */
import { defaultOptions, startServer } from "./server";

const { PORT, API_TOKEN, CONTROL, EXTRA_PHRASES, WEB_ROOT, GUIDE, SESSIONS_FILE } = process.env;

function fail(sentence: string): never {
  console.error(sentence);
  process.exit(1);
}

function numberFrom(
  name: string,
  text: string | undefined,
  usual: number,
  highest: number,
): number {
  // An unset and an empty variable both mean the usual value, whereas `0` is taken as given.
  if (!text) return usual;
  // The pattern turns down texts that `Number` alone would accept, such as `-1`, `1.5` or `1e3`.
  if (!/^\d+$/.test(text) || Number(text) > highest)
    fail(`${name} must be a whole number from 0 to ${highest}, not "${text}".`);
  return Number(text);
}

/** How to try the app, which runs at the address in `GUIDE`. */
const guide = (address: string) => `
Lumaro is ready: ${address}

  Sign in as  anna@clinic.example   everything on, two organizations to choose from
         or   bo@clinic.example     straight to the tabs
  Password    test1234

Codes that the app asks for are shown here instead of being mailed. Ctrl+C ends it.
`;

const port = numberFrom("PORT", PORT, defaultOptions.port, 65_535);

// `||` makes a variable that is set but empty count as unset.
startServer({
  port,
  apiToken: API_TOKEN || defaultOptions.apiToken,
  control: /^(1|on|true|yes)$/i.test(CONTROL ?? ""),
  extraPhrases: numberFrom("EXTRA_PHRASES", EXTRA_PHRASES, defaultOptions.extraPhrases, 100_000),
  webRoot: WEB_ROOT || defaultOptions.webRoot,
  sessionsFile: SESSIONS_FILE,
  // No mail is sent, so the codes are printed here.
  onMail: GUIDE
    ? (email, code) => console.log(`Mail to ${email}: your code is ${code}`)
    : undefined,
}).then(
  (server) => {
    console.log(
      GUIDE ? guide(GUIDE) : `Lumaro's local server runs at http://localhost:${server.port}`,
    );
    for (const signal of ["SIGINT", "SIGTERM"] as const) {
      // After the first signal the handler is gone, so a second Ctrl+C ends the process even if
      // closing hangs.
      process.once(signal, () => void server.close().then(() => process.exit(0)));
    }
  },
  (error: NodeJS.ErrnoException) => {
    if (error.code === "EADDRINUSE")
      fail(
        `Port ${port} is taken: stop the program that uses it, or choose another one, such as PORT=${port + 1}.`,
      );
    if (error.code === "EACCES")
      fail(`Port ${port} may not be used: choose one above 1023, such as PORT=5080.`);
    fail(`The local server could not start: ${error.stack ?? error.message}`);
  },
);
