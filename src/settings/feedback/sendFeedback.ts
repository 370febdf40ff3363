import { selectCurrentClinic, selectCurrentOrganization } from "#/organization/accountSection";
import { readNothing } from "#/services/answerReaders";
import { ApiEndpoints } from "#/services/apiEndpoints";
import { askBackend } from "#/services/askBackend";
import { Methods } from "#/services/backendClient";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { selectUserLocale } from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import type { OfferedFeedbackType } from "./feedbackTypes";

/** What the form holds. */
export interface FeedbackFields {
  message: string;
  email: string;
  clinicName: string;
  clinicType: string;
  country: string;
  city: string;
}

export const emptyFeedback = (): FeedbackFields => ({
  message: "",
  email: "",
  clinicName: selectCurrentClinic(getStore().getState())?.username ?? "",
  clinicType: "",
  country: "",
  city: "",
});

/** True once the backend has the message. */
export async function sendFeedback(
  type: OfferedFeedbackType,
  { message, email, ...clinic }: FeedbackFields,
): Promise<boolean> {
  const state = getStore().getState();
  const answer = await askBackend(ApiEndpoints.feedback(), readNothing, {
    method: Methods.POST,
    data: {
      message,
      label: type,
      userEmail: email,
      originalLanguage: selectUserLocale(state),
      extraDetails: { ...clinic, organizationName: selectCurrentOrganization(state)?.name ?? "" },
    },
  });
  if (!answer.ok) return false;
  const hasClinicDetails = Object.values(clinic).some((detail) => detail !== "");
  amplitudeLogger.logFeedbackProvidedEvent(type, email !== "", hasClinicDetails);
  return true;
}
