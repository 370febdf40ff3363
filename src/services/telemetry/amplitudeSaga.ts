import type { PayloadAction } from "@reduxjs/toolkit";
import type { SagaIterator } from "redux-saga";
import { takeEvery } from "redux-saga/effects";
import type { Clinic, Organization } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { UserProperties } from "#/services/telemetry/userProperties";

type LocaleChange = PayloadAction<{ newCulture: string; previousCulture?: string | null }>;

function setAmplitudeUserLocale({ payload }: LocaleChange): void {
  const { newCulture, previousCulture } = payload;
  if (previousCulture && previousCulture !== newCulture)
    amplitudeLogger.logLocaleChange({ fromLocale: previousCulture, toLocale: newCulture });
  UserProperties.userLanguage(newCulture);
}

function setOrganizationInfo({ payload }: PayloadAction<Organization | null | undefined>): void {
  UserProperties.organizationName(payload?.name);
  UserProperties.organizationId(payload?.id);
}

function setCurrentClinicInfo({ payload }: PayloadAction<Clinic | null | undefined>): void {
  UserProperties.clinicId(payload?.id);
}

function clearAccountInfoOnSignout(): void {
  UserProperties.clinicId(null);
  UserProperties.sharedAccountUsername(null);
  UserProperties.organizationName(null);
  UserProperties.organizationId(null);
  UserProperties.accountType(null);
}

/** Keeps the analytics properties of language, organization and account in step with the store. */
export function* amplitudeSaga(): SagaIterator<void> {
  yield takeEvery("settings/setUserLocale", setAmplitudeUserLocale);
  yield takeEvery("account/setOrganization", setOrganizationInfo);
  yield takeEvery("account/setCurrentClinic", setCurrentClinicInfo);
  yield takeEvery("auth/signOut", clearAccountInfoOnSignout);
}
