import type { RootState } from "#/state/RootState";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { selectLiveTranslateAccuracyThreshold } from "#/organization/useOrganizationSettings";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { logTranslationToSession } from "#/session_log/logTranslationToSession";
import { LiveTranslateRole } from "#/state/LiveTranslateRole";
import {
  selectLiveTranslateSourceLanguage,
  selectTargetGender,
  selectTargetLanguage,
  selectUserLanguage,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { readFeatureFlag } from "#/texts/useFeatureFlag";
import { changeTurn, selectTurn } from "../liveTranslateSection";
import { fetchExactPhraseMatch } from "../translation/fetchExactPhraseMatch";
import { fetchMachineTranslation } from "../translation/fetchMachineTranslation";
import type { SpokenTurn } from "./SpokenTurn";
import { TurnTranslator, type TurnToTranslate } from "./TurnTranslator";

export const turnTranslator = new TurnTranslator({
  async findVerified({ turn, source, target }) {
    const state = getStore().getState();
    const isOn = readFeatureFlag(state, { appTextKey: "featureFlag_liveTranslateVerifiedPhrase" });
    if (!isOn) return undefined;
    const { languageCode: from } = source;
    const { languageCode: into } = target;
    const match = await fetchExactPhraseMatch({
      text: turn.text.trim(),
      sourceCultureCode: from,
      targetCultureCode: into,
      organizationId: selectCurrentOrganization(state)?.id,
    });
    if (match) {
      const { id } = match.exactMatchedTargetLabel;
      amplitudeLogger.logLiveTranslateVerifiedPhrase(id, from, into);
    }
    return match;
  },
  async translate({ turn, source, target }, onSent) {
    if (!source.capabilities.machineTranslation || !target.capabilities.machineTranslation)
      return undefined;
    const state = getStore().getState();
    return fetchMachineTranslation({
      text: turn.text.trim(),
      sourceLanguage: source.machineTranslationLanguageCode ?? "",
      targetLanguage: target.machineTranslationLanguageCode ?? "",
      liveTranslateMode: turn.questionId === undefined ? "lt-tab" : "lt-reply",
      organizationId: selectCurrentOrganization(state)?.id,
      accuracyThreshold: selectLiveTranslateAccuracyThreshold(state),
      onSent,
    });
  },
  keep: (id, change) => void getStore().dispatch(changeTurn({ id, ...change })),
});

/** Writes a turn into the session log, once. Called only after its translation was shown. */
export function logShownTurn(id: SpokenTurn["id"]): void {
  const { dispatch, getState } = getStore();
  const asked = describeTurn(getState(), id);
  if (!asked || asked.turn.isLogged) return;
  dispatch(changeTurn({ id, isLogged: true }));
  const { turn, source, target } = asked;
  const { questionId, translation: { verified, machine } = {} } = turn;
  const isFromDriver = turn.speaker === LiveTranslateRole.Driver;
  const isReply = !isFromDriver && questionId !== undefined;
  // A withheld translation is logged without its text.
  const shown = machine?.translationBlocked ? "" : machine?.translatedText;
  dispatch(
    logTranslationToSession({
      direction: isFromDriver ? "hcpToPatient" : "patientToHcp",
      origin: isReply ? "reply" : "liveTranslate",
      translationMethod: verified ? "verified" : "machine",
      sourceText: verified?.source.variants[0]?.text || turn.text.trim(),
      targetText: verified?.target.variants[0]?.text ?? shown ?? "",
      metadata: { labelId: questionId, questionId: isReply ? questionId : undefined },
      sourceLanguage: source,
      targetLanguage: target,
    }),
  );
}

/** Gives undefined without a text, or if both sides have the same language. */
export function describeTurn(
  state: RootState,
  id: SpokenTurn["id"] | undefined,
): TurnToTranslate | undefined {
  const turn = selectTurn(state, id);
  if (!turn?.text.trim()) return undefined;
  // A reply to a phrase is translated into the app's language, in which the user has read the phrase.
  const isReply = turn.questionId !== undefined;
  const driver = (isReply ? selectUserLanguage : selectLiveTranslateSourceLanguage)(state);
  const responder = selectTargetLanguage(state);
  if (!driver || !responder || driver.languageCode === responder.languageCode) return undefined;
  const isFromDriver = turn.speaker === LiveTranslateRole.Driver;
  const [source, target] = isFromDriver ? [driver, responder] : [responder, driver];
  return { turn, source, target, gender: selectTargetGender(state) };
}

const LONGEST_HEAD_START_MS = 50;

/**
 * Requests a turn's translation, then calls `show` to open its screen. Rendering that blocks the thread, so the
 * request has to be sent first.
 */
export function translateAhead(id: SpokenTurn["id"], show: () => void): void {
  let isShown = false;
  const showOnce = () => {
    if (!isShown) show();
    isShown = true;
  };
  // Opens the screen in any case: without a network or machine translation no request is sent.
  setTimeout(showOnce, LONGEST_HEAD_START_MS);
  const asked = describeTurn(getStore().getState(), id);
  if (asked) void turnTranslator.translate(asked, () => setTimeout(showOnce));
}
