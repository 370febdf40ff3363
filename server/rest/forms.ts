import { Refusal } from "../http/refusal";
import type { Endpoints } from "./endpoints";

const feedbackLabels = [
  "PHRASE_REQUEST",
  "FEATURE_REQUEST",
  "LANGUAGE_REQUEST",
  "TYPOS",
  "BUG",
  "SEARCH_SURVEY",
];

/** Only checks the forms. What users send can be read in the request log. */
export function formEndpoints(api: Endpoints): void {
  api.open("POST /api/Feedback", (call) => {
    call.oneOf("label", feedbackLabels);
    if ([...call.text("message")].length > 280) throw new Refusal(400);
  });

  api.open("POST /api/form/lt-demo", (call) => {
    call.text("email");
    call.text("organizationName");
  });
}
