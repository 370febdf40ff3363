/*
 * Listens for four store actions and passes what they carry to the analytics user properties. Each
 * action type is tied to a handler by follow, which runs the handler through unharmed, so one that
 * throws leaves the listeners in place. Nothing is updated until the saga has been started on the
 * store's middleware.
 */
import type { PayloadAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { takeEvery } from "redux-saga/effects";
import type { Clinic, Organization } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { unharmed } from "#/services/telemetry/outlets";
import { UserProperties } from "#/services/telemetry/userProperties";
import { signOut } from "#/state/signOut";

type LocaleChange = PayloadAction<{ newCulture: string; previousCulture?: string | null }>;

function setAmplitudeUserLocale({ payload }: LocaleChange): void {
  const { newCulture, previousCulture } = payload;
  // A first choice of language, without a previous one, and a repeat of the same language set the
  // property but log no change.
  if (previousCulture && previousCulture !== newCulture)
    amplitudeLogger.logLocaleChange({ fromLocale: previousCulture, toLocale: newCulture });
  UserProperties.userLanguage(newCulture);
}

function setOrganizationInfo({ payload }: PayloadAction<Organization | null | undefined>): void {
  UserProperties.organization(payload);
}

function setCurrentClinicInfo({ payload }: PayloadAction<Clinic | null | undefined>): void {
  UserProperties.clinicId(payload?.id);
}

/**
 * Sends null for what belonged to the account. The language isn't cleared, so it outlasts the
 * sign-out.
 */
function clearAccountInfoOnSignout(): void {
  UserProperties.clinicId(null);
  UserProperties.sharedAccountUsername(null);
  UserProperties.organization(null);
  UserProperties.accountType(null);
}

/** A value that can't be sent doesn't end the saga. */
const follow = <Payload>(type: string, write: (action: PayloadAction<Payload>) => void) =>
  takeEvery(type, (action: PayloadAction<Payload>) => void unharmed(() => write(action)));

/** Updates the analytics properties of language, organization and account when the store changes. */
export function* amplitudeSaga(): SagaIterator<void> {
  // takeEvery doesn't block, so the saga passes all four lines at once. The types are plain texts
  // and must match those of the dispatched actions.
  yield follow("settings/setUserLocale", setAmplitudeUserLocale);
  yield follow("account/setOrganization", setOrganizationInfo);
  yield follow("account/setCurrentClinic", setCurrentClinicInfo);
  yield follow(signOut.type, clearAccountInfoOnSignout);
}
