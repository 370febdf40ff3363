/*
 * Connects the translation of a turn to the store, the two translation requests and the session
 * log. `findVerified` and `translate` answer undefined when they are switched off or not possible,
 * which leaves the decision to the caller, and `onResult` writes a finished result to the log. The
 * store is read at each call, so the settings of that moment apply.
 */
import { selectCurrentOrganization } from "#/organization/accountSection";
import { selectLiveTranslateAccuracyThreshold } from "#/organization/useOrganizationSettings";
import type { LiveTranslateRouteParams } from "#/routes/params";
import { amplitudeLogger } from "#/services/telemetry/amplitudeLogger";
import { logTranslation } from "#/session_log/logTranslation";
import { keepInTab, recallFromTab } from "#/state/keptInTab";
import { getStore } from "#/state/storeHandle";
import { readFeatureFlag } from "#/texts/useFeatureFlag";
import { fetchExactPhraseMatch } from "../translation/fetchExactPhraseMatch";
import { fetchMachineTranslation } from "../translation/fetchMachineTranslation";
import type { TurnTranslationMeans } from "./TurnTranslation";

/** Translates and logs for the screen of one cycle. */
export function createTurnTranslationMeans(
  { cycleId, fromLTReply, labelId }: LiveTranslateRouteParams,
  onSent?: () => void,
): TurnTranslationMeans {
  return {
    async findVerified({ text, source, target }) {
      const state = getStore().getState();
      const isOn = readFeatureFlag(state, {
        appTextKey: "featureFlag_liveTranslateVerifiedPhrase",
      });
      if (!isOn) return undefined;
      const organizationId = selectCurrentOrganization(state)?.id;
      const { languageCode: from } = source;
      const { languageCode: into } = target;
      const match = await fetchExactPhraseMatch(text, from, into, organizationId);
      // Counted as soon as a phrase is found, even if the caller then drops it for lack of a
      // wording or because a newer turn has begun.
      if (match) {
        const { id } = match.exactMatchedTargetLabel;
        amplitudeLogger.logLiveTranslateVerifiedPhrase(id, from, into);
      }
      return match;
    },
    async translate({ text, source, target }) {
      // Both languages have to support it. The caller shows undefined as a failure unless a
      // verified phrase was found.
      if (!source.capabilities.machineTranslation || !target.capabilities.machineTranslation)
        return undefined;
      const state = getStore().getState();
      return fetchMachineTranslation(
        source.machineTranslationLanguageCode ?? "",
        target.machineTranslationLanguageCode ?? "",
        text,
        fromLTReply ? "lt-reply" : "lt-tab",
        selectCurrentOrganization(state)?.id,
        selectLiveTranslateAccuracyThreshold(state),
        false,
        { onSent },
      );
    },
    onResult({ text, source, target, isFromDriver }, { verified, machine }) {
      // After a reload the same turn is translated once more.
      const use = [cycleId, text, source.languageCode, target.languageCode].join();
      // Only the last use is remembered, under a key such as `4,Hello,en-US,es-ES`. The same turn
      // twice in a row is logged once, but after a different one it would be logged again.
      if (recallFromTab("logged") === use) return;
      keepInTab("logged", use);
      // What the driver says within a reply is logged as an ordinary live translation, without a
      // `questionId`.
      const isReply = fromLTReply && !isFromDriver && labelId !== undefined;
      getStore().dispatch(
        logTranslation({
          direction: isFromDriver ? "hcpToPatient" : "patientToHcp",
          origin: isReply ? "reply" : "liveTranslate",
          translationMethod: verified ? "verified" : "machine",
          sourceText: verified?.source.variants[0]?.text || text,
          // What was withheld nobody said.
          targetText:
            verified?.target.variants[0]?.text ??
            (machine?.translationBlocked ? "" : machine?.translatedText) ??
            "",
          metadata: { labelId, questionId: isReply ? labelId : undefined },
          sourceLanguage: source,
          targetLanguage: target,
        }),
      );
    },
  };
}
