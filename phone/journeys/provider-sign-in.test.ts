import { beforeEach, expect, test } from "@jest/globals";
import { control, press, see, startApp, type, waitFor } from "../app";
import { browser } from "../native/ExpoWebBrowser";

/** Completes the identity provider's page as this user. */
const allowAs = (email: string) => async (url: string) => {
  const page = await (await machine.fetch(url)).text();
  const form = new URLSearchParams({ email, answer: "allow" });
  for (const [, name = "", value = ""] of page.matchAll(/"hidden" name="(.*?)" value="(.*?)"/g))
    form.set(name, value);
  const [address = ""] = url.split("?");
  const answer = await machine.fetch(address, {
    method: "POST",
    headers: { "Content-Type": "application/x-www-form-urlencoded" },
    body: form.toString(),
    redirect: "manual",
  });
  return answer.headers.get("location");
};

beforeEach(async () => {
  await startApp();
  await press("Sign in");
});

test("a closed page changes nothing, and the next one signs the user in", async () => {
  browser.visit = async () => {
    browser.visit = allowAs("bo@clinic.example");
    return null;
  };
  await press("Continue with Google");
  await waitFor(() => expect(browser.opened).toHaveLength(1));
  await press("Continue with Google");
  await see("Library");
  const [sent] = await control.requests("POST", "/api/account/validate-sso-token");
  expect(sent?.body).toMatchObject({ provider: "google" });
});

test("an organization's own provider returns to the app as well", async () => {
  browser.visit = allowAs("sam@forced.example");
  await type(/email/i, "sam@forced.example");
  await press("Continue");
  await press("Continue with Forced Hospital");
  await see("Library");
});
