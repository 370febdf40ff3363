/*
 * Supplies the starting values of the feedback form and posts the finished form to the backend.
 * The user's locale and organization are read from the store at the moment of sending, not from
 * the form. A request that fails gives false and logs nothing, so the analytics event stands for
 * messages the backend has accepted.
 */
import { selectCurrentClinic, selectCurrentOrganization } from "#/organization/accountSection";
import { readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import type { FeedbackExtraDetails, FeedbackRequest } from "#/services/records";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectUserLocale } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { OfferedFeedbackType } from "./feedbackTypes";

/** The form's fields. */
export interface FeedbackFields extends Omit<FeedbackExtraDetails, "organizationName"> {
  message: string;
  email: string;
}

/**
 * A function rather than a constant, because the clinic name is read from the store at each call;
 * without a current clinic it is empty.
 */
export const emptyFeedback = (): FeedbackFields => ({
  message: "",
  email: "",
  clinicName: selectCurrentClinic(getStore().getState())?.username ?? "",
  clinicType: "",
  country: "",
  city: "",
});

/** Resolves with true once the backend has the message. */
export async function sendFeedback(
  type: OfferedFeedbackType,
  { message, email, ...clinic }: FeedbackFields,
): Promise<boolean> {
  const state = getStore().getState();
  // `clinic` holds whatever is left after `message` and `email`, so a further detail field goes
  // along without a change here.
  const data: FeedbackRequest = {
    message,
    label: type,
    userEmail: email,
    originalLanguage: selectUserLocale(state),
    extraDetails: { ...clinic, organizationName: selectCurrentOrganization(state)?.name ?? "" },
  };
  const answer = await askBackend(ApiEndpoints.feedback(), readNothing, {
    method: Methods.POST,
    data,
  });
  if (!answer.ok) return false;
  const hasClinicDetails = Object.values(clinic).some((detail) => detail !== "");
  // The event carries whether an email and details were given, not their contents.
  amplitudeLogger.logFeedbackProvidedEvent(type, email !== "", hasClinicDetails);
  return true;
}
