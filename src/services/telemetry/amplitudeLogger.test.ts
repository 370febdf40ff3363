/*
 * Tests what reaches each analytics service when events are logged, a user is identified, user
 * properties are set or store actions arrive. The outlets write their calls to telemetryRecord,
 * one list shared by all tests and emptied before each, and sentTo picks the calls of a single
 * service from it. Expected lists are compared whole where an extra call would be a failure, and
 * with toContainEqual where other calls may be present.
 */
import { configureStore, Tuple } from "@reduxjs/toolkit";
import createSagaMiddleware from "redux-saga";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { storage } from "#/platform/storage";
import { amplitudeLogger, AmplitudeLogTypes } from "#/services/telemetry/amplitudeLogger";
import { amplitudeSaga } from "#/services/telemetry/amplitudeSaga";
import { setCustomerIoEventUser, syncCustomerIoIdentity } from "#/services/telemetry/messaging";
import { connectTelemetry, outlets, telemetryRecord } from "#/services/telemetry/outlets";
import { UserProperties } from "#/services/telemetry/userProperties";
import { signOut } from "#/state/signOut";

/**
 * Each entry becomes one flat list, such as ["logEvent", "TranslationLog", {...}], in the order of
 * the calls.
 */
const sentTo = (service: string) =>
  telemetryRecord
    .filter((entry) => entry.service === service)
    .map(({ operation, args }) => [operation, ...args]);

beforeEach(() => {
  // An imported binding can't be assigned, so the shared array is emptied in place.
  telemetryRecord.length = 0;
});

describe("an event", () => {
  it("is sent to all services, with its values as texts", async () => {
    await amplitudeLogger.log(AmplitudeLogTypes.LIVE_TRANSLATE_BACK_TRANSLATION_TRIGGERED, {
      count: 0,
      isOn: false,
      nothing: null,
      missing: undefined,
      cultures: ["sv-SE", "ar-SA"],
    });
    const texts = {
      count: "0",
      isOn: "false",
      nothing: "null",
      missing: "undefined",
      cultures: "sv-SE,ar-SA",
    };
    expect(sentTo("amplitude")).toEqual([
      ["logEvent", "LIVE_TRANSLATE_BACK_TRANSLATION_TRIGGERED", texts],
    ]);
    // The name has 41 characters, one over the limit, so cutName keeps the first 39 and the final
    // "ed" is lost. Amplitude gets the full name.
    expect(sentTo("firebaseAnalytics")).toEqual([
      ["logEvent", "live_translate_back_translation_trigger", texts],
    ]);
  });

  it("contains the search query, and only ids and modes of a route", async () => {
    amplitudeLogger.logTranslation({
      labelId: 7,
      variant: "Neutral",
      sourceCultureCode: "en-US",
      targetCultureCode: "",
      searchInfo: { searchQuery: "pain", searchListIndex: 0 },
    });
    amplitudeLogger.logSearchSurveyEvent("SEARCH_SURVEY_SENT", {
      query: "pain",
      searchCount: 3,
    });
    // The email must be removed on the way, while playlistId is expected to remain.
    amplitudeLogger.logLocationChange("Login", "ResetPassword", {
      email: "anna@care.test",
      playlistId: 4,
    });
    // Searches the record of all services at once, so the address may not turn up in any of them.
    expect(JSON.stringify(telemetryRecord)).not.toMatch(/anna/i);
    // The phrase went through log, which made its values texts, and its empty target became
    // "none". The survey and the route skip log, so their 3 and 4 are still numbers.
    expect(sentTo("amplitude")).toEqual([
      [
        "logEvent",
        "TranslationLog",
        expect.objectContaining({
          labelId: "7",
          targetCultureCode: "none",
          tabName: "none",
          searchQuery: "pain",
          searchListIndex: "0",
          isRecentSearch: "false",
        }),
      ],
      ["logEvent", "SEARCH_SURVEY_SENT", { query: "pain", searchCount: 3 }],
      [
        "logEvent",
        "LocationChangeLog",
        { fromLocation: "Login", toLocation: "ResetPassword", routeData: { playlistId: 4 } },
      ],
    ]);
  });

  it("is sent to the other services if one fails", async () => {
    const { amplitude } = outlets;
    const fail = () => {
      throw new Error("down");
    };
    connectTelemetry({ amplitude: { ...amplitude, logEvent: fail } });
    await amplitudeLogger.log("TCAcceptLog");
    // Put back before the check, so that a failed expectation can't leave the throwing outlet to
    // later tests.
    connectTelemetry({ amplitude });
    expect(sentTo("firebaseAnalytics")).toEqual([["logEvent", "t_c_accept_log", {}]]);
  });
});

describe("messaging", () => {
  // The event user is set only after the identity has been synced, so events in between belong to
  // nobody.
  const identify = async (id: string | null) => {
    await syncCustomerIoIdentity(id, {});
    setCustomerIoEventUser(id);
  };
  const translate = (parameters: object) =>
    amplitudeLogger.log("LIVE_TRANSLATE_TRANSLATION_MADE", {
      targetCultureCode: " ar-SA ",
      ...parameters,
    });

  it("gets only mapped events, and only of the identified user", async () => {
    // Nobody is identified yet, so this event leaves no entry.
    await translate({});
    await identify("anna");
    await translate({ liveTranslateMode: "lt-tab", translationBlocked: false });
    // This event and the next two are expected to leave no entry: one is blocked, one is a
    // back-translation, and "Login" isn't mapped.
    await translate({ translationBlocked: true });
    await translate({ liveTranslateMode: "back-translation" });
    await amplitudeLogger.log("Login", { method: "email" });

    // Deliberately not awaited, so the next event falls into the change from one user to the other
    // and must be counted for neither.
    const change = identify("bo");
    await translate({});
    await change;
    // A target of "none" still gives an event, but one without target_language. In the earlier
    // event the spaces around "ar-SA" were trimmed.
    await translate({ targetCultureCode: "none" });
    expect(sentTo("customerIo")).toEqual([
      ["identify", "anna", {}],
      ["track", "live_translate_translation_made", { target_language: "ar-SA" }],
      ["clearIdentify"],
      ["identify", "bo", {}],
      ["track", "live_translate_translation_made"],
    ]);
  });
});

describe("user properties", () => {
  it("of the organization cause one fetch of the remote settings, 20 s later", async () => {
    vi.useFakeTimers();
    UserProperties.organization({ id: 7, name: "Care AB" });
    UserProperties.textScale(1.3);
    // Advancing by 0 ms lets pending promises run without reaching the delayed fetch.
    await vi.advanceTimersByTimeAsync(0);
    // Name and id of the organization share one timer, and the text scale adds none.
    expect(vi.getTimerCount()).toBe(1);
    vi.useRealTimers();
    expect(sentTo("amplitude")).toEqual([
      ["identify", "OrganizationName", "care ab"],
      ["identify", "OrganizationId", 7],
      ["identify", "TextScale", 1.3],
    ]);
    expect(sentTo("firebaseAnalytics")).toContainEqual([
      "setUserProperty",
      "organization_name",
      "care ab",
    ]);
    expect(sentTo("firebaseAnalytics")).toContainEqual(["setUserProperty", "text_scale", "1.3"]);
  });
});

it("are still updated after a value that can't be sent", () => {
  const saga = createSagaMiddleware();
  const store = configureStore({ reducer: () => null, middleware: () => new Tuple(saga) });
  // The middleware must be part of a store before a saga can run on it, so this comes after
  // configureStore.
  saga.run(amplitudeSaga);
  // The name is a number where a text is expected. The failed update must not end the saga, or the
  // sign-out below would go unnoticed.
  store.dispatch({ type: "account/setOrganization", payload: { id: 7, name: 7 } });
  store.dispatch(signOut());
  expect(sentTo("amplitude")).toContainEqual(["identify", "AccountType", null]);
});

describe("the first start", () => {
  it("is logged once", async () => {
    // The same key as INSTALL_KEY in the logger. Without it the app counts as newly installed.
    await storage.removeMany(["narvo.kvo.install"]);
    await amplitudeLogger.validateFirstInstall();
    await amplitudeLogger.validateFirstInstall();
    expect(sentTo("amplitude")).toEqual([["logEvent", "AppStateLog", { appState: "install" }]]);
  });
});
