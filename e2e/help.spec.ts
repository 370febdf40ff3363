/*
 * Tests the feedback forms and the demo request, above all what happens when sending fails. Each
 * failure is arranged with control.next just before the form is sent, then the user dismisses the
 * alert and sends again from the same page. At the end the requests recorded by control show that
 * the fields survived and that no press led to an extra request. openFeedback brings the feedback
 * tests to the chosen form.
 */
import { expect, test, type Page } from "./fixtures";
import { signIn } from "./signIn";

/**
 * Refusals and lost responses are both reported in this dialog, which has to be dismissed before
 * the form can be used again.
 */
const alert = (page: Page) => page.getByRole("alertdialog");

async function openFeedback(page: Page, kind: string) {
  await signIn(page, "bo@clinic.example");
  // Loading another address before signing in has finished could interrupt it, so this waits for
  // the navigation first.
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/help-center");
  await page.getByRole("button", { name: "Feedback" }).click();
  await page.getByRole("button", { name: kind }).click();
}

test("a refused request keeps every field, and only a received one is thanked for", async ({
  page,
  control,
}) => {
  await openFeedback(page, "Request a phrase");
  // The message is required, so the form can't go on while it is empty.
  await expect(page.getByRole("button", { name: "Next" })).toBeDisabled();
  await page.getByLabel("Tell us more").fill("Does it hurt when you swallow?");
  await page.getByLabel("Email (optional)").fill("bo@clinic.example");
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByLabel("Type of clinic").fill("Throat");
  await page.getByRole("button", { name: "Next" }).click();
  await page.getByLabel("Country").fill("Sweden");

  // Going back by the browser or by the header keeps the fields.
  await page.goBack();
  await expect(page.getByLabel("Type of clinic")).toHaveValue("Throat");
  await page.getByRole("button", { name: "Go back" }).click();
  await expect(page.getByLabel("Tell us more")).toHaveValue("Does it hurt when you swallow?");
  await page.getByRole("button", { name: "Next" }).click();
  // Skipping passes the page without clearing it: "Throat" is still in the request that is checked
  // at the end.
  await page.getByRole("button", { name: "Skip" }).click();

  // Affects the next matching request alone, so the second press of Send gets the ordinary answer,
  // 204.
  await control.next({ method: "POST", path: "/api/Feedback", status: 500 });
  await page.getByRole("button", { name: "Send" }).click();
  await expect(alert(page)).toBeVisible();
  await alert(page).getByRole("button").click();
  await expect(page.getByText("Thank you for your feedback!")).toBeHidden();
  await expect(page.getByLabel("Country")).toHaveValue("Sweden");

  await page.getByRole("button", { name: "Send" }).click();
  await page.getByRole("button", { name: "Done" }).click();
  await expect(page.getByRole("heading", { name: "Settings" }).first()).toBeVisible();
  const sent = await control.requests("POST", "/api/Feedback");
  // Exactly two requests, the refused one and its repetition.
  expect(sent.map(({ status }) => status)).toEqual([500, 204]);
  // The second request has to be complete, not just the fields of the last page. The city was left
  // blank and is sent as an empty string, while the names of the clinic and the organization were
  // never typed here, so any string is accepted.
  expect(sent[1]!.body).toEqual({
    message: "Does it hurt when you swallow?",
    label: "PHRASE_REQUEST",
    userEmail: "bo@clinic.example",
    originalLanguage: "en-US",
    extraDetails: {
      country: "Sweden",
      city: "",
      clinicName: expect.any(String),
      clinicType: "Throat",
      organizationName: expect.any(String),
    },
  });
});

// Both kinds share one flow and differ in the label that the request has to carry.
for (const [kind, label] of [
  ["Report a wrong translation", "TYPOS"],
  ["Report a problem", "BUG"],
] as const)
  test(`${kind}: one page, and no thanks for a lost response`, async ({ page, control }) => {
    await openFeedback(page, kind);
    await page.getByLabel("Tell us more").fill("Cough is wrong in Spanish");
    // The request arrives but its response is lost, so the app can't know that it was received. It
    // has to show the alert and keep the text instead of giving thanks.
    await control.next({ method: "POST", path: "/api/Feedback", loseAnswer: true });
    await page.getByRole("button", { name: "Send" }).dblclick();
    await expect(alert(page)).toBeVisible();
    await alert(page).getByRole("button").click();
    await expect(page.getByLabel("Tell us more")).toHaveValue("Cough is wrong in Spanish");
    await page.getByRole("button", { name: "Send" }).click();
    await expect(page.getByText("Thank you for your feedback!")).toBeVisible();
    await page.keyboard.press("Escape");
    await expect(page.getByRole("heading", { name: "Settings" }).first()).toBeVisible();
    const sent = await control.requests("POST", "/api/Feedback");
    // One request comes from the double click and one from sending again. If both clicks had
    // counted, there would be three.
    expect(sent.map(({ body }) => (body as { label: string }).label)).toEqual([label, label]);
  });

test("an address without a type of feedback opens the choice of types", async ({ page }) => {
  await signIn(page, "bo@clinic.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  // The type in the address isn't one the form offers, so the user has to be given the choice
  // instead of an empty or broken form.
  await page.goto("/feedback?selectedType=SEARCH_SURVEY&sourceScene=Nowhere");
  await page.getByRole("button", { name: "Suggest a feature" }).click();
  await expect(page.getByRole("heading", { name: "Suggest a feature" })).toBeVisible();
});

test("requests a demo once, with a valid address and an organization", async ({
  page,
  control,
}) => {
  await signIn(page, "bo@clinic.example");
  await expect(page.getByRole("navigation")).toBeVisible();
  await page.goto("/request-more-information");
  const country = page.getByLabel("Country");
  const organization = page.getByLabel("Organization");
  // Clearing the field makes the test independent of any name that was filled in beforehand.
  await organization.fill("");
  await country.press("Enter");
  await organization.fill("Riverside");
  // Browsers accept an address without a dot after the @ in an email field, so the form needs a
  // stricter check of its own to show this message.
  await page.getByLabel("Work email").fill("bo@clinic");
  await country.press("Enter");
  await expect(page.getByText("valid email", { exact: false })).toBeVisible();
  // Covers both attempts so far: the one without an organization and the one with the incomplete
  // address.
  expect(await control.requests("POST", "/api/form/lt-demo")).toEqual([]);

  await page.getByLabel("Work email").fill("bo@clinic.example");
  await control.next({ method: "POST", path: "/api/form/lt-demo", status: 503 });
  await country.press("Enter");
  await alert(page).getByRole("button").click();
  await country.press("Enter");
  // Pressed again at once, while the request may still be running. The statuses below allow one
  // refused and one accepted request, so this press must not send a third.
  await country.press("Enter");
  await expect(page.getByText("be in touch", { exact: false })).toBeVisible();
  await page.getByRole("button", { name: "Done" }).click();
  await expect(page).toHaveURL(/library/);
  const sent = await control.requests("POST", "/api/form/lt-demo");
  expect(sent.map(({ status }) => status)).toEqual([503, 204]);
  // Fields left blank are sent as empty strings instead of being omitted.
  expect(sent[1]!.body).toEqual({
    email: "bo@clinic.example",
    organizationName: "Riverside",
    jobTitle: "",
    country: "",
  });
});
