import { isHeldToPlay, play, prepareToPlay } from "#/platform/audioPlayback";
import { showDialog } from "#/platform/dialog";
import { NoSoundOutputError } from "#/platform/loudspeaker/NoSoundOutputError";
import { network } from "#/platform/network";
import { voice } from "#/platform/voice/voice";
import {
  FirebaseCrashlyticsLogger,
  TRANSLATION_SOUND_LOAD_ERROR,
} from "#/services/telemetry/FirebaseCrashlyticsLogger";
import { selectAccessibilityScreenReaderEnabled } from "#/state/accessibilitySection";
import {
  addConsentedSensitiveWarning,
  selectConsentedSensitiveWarnings,
  selectSoundPlaySpeed,
} from "#/state/settingsSection";
import { getStore } from "#/state/storeHandle";
import { textNow } from "#/texts/eventTexts";
import { alertGeneral } from "#/texts/generalAlert";
import {
  addDownloadedSound,
  DownloadStatus,
  selectDownloadedSounds,
  updateDownloadedSounds,
} from "../soundSections";
import { LONGEST_FETCH_MS, type SoundMeans } from "./PhraseSoundPlayer";
import { fetchSound, getSoundPath, isSoundKept, type PhraseSound } from "./soundFiles";

const getState = () => getStore().getState();

export const alertMissingSound = () =>
  showDialog({
    title: textNow("sound_missingSoundAlertTitle"),
    message: textNow("sound_missingSoundAlertBody"),
    cancelable: true,
  });

const askConsent = () =>
  new Promise<boolean>((resolve) =>
    showDialog({
      title: textNow("alertTitleImportant"),
      message: textNow("sensitiveWarningAlertText"),
      buttons: [{ text: "OK", onPress: () => resolve(true) }],
      cancelable: true,
      onDismiss: () => resolve(false),
    }),
  );

/** Plays a phrase's recording by the user's settings, on this device and from this backend. */
export function createSoundMeans(sound: PhraseSound, isSensitive: boolean): SoundMeans {
  const { labelId, culture, variant } = sound;
  const checksum = variant.soundChecksum;
  return {
    voice,
    play: (turn, options) =>
      play(getSoundPath(variant), turn, { ...options, speed: selectSoundPlaySpeed(getState()) }),
    async isKept() {
      const isKept = await isSoundKept(sound).catch(() => false);
      if (isKept) prepareToPlay(getSoundPath(variant));
      return isKept || isHeldToPlay(getSoundPath(variant));
    },
    async fetch() {
      const fetched = await fetchSound(sound, LONGEST_FETCH_MS);
      if (fetched.outcome === "kept")
        getStore().dispatch(addDownloadedSound({ culture, checksum }));
      if (fetched.outcome === "none") {
        const none = { culture, checksum, downloadStatus: DownloadStatus.NotFound };
        getStore().dispatch(updateDownloadedSounds({ updates: [none] }));
      }
      if (fetched.outcome !== "failed" || !fetched.hold) return fetched;
      return fetched.hold().then(
        () => ({ outcome: "kept" }),
        () => fetched,
      );
    },
    isKnownMissing: () =>
      selectDownloadedSounds(getState()).downloadsByCulture[culture]?.[checksum] ===
      DownloadStatus.NotFound,
    isScreenReaderOn: () => selectAccessibilityScreenReaderEnabled(getState()),
    async getConsent(isStillWanted) {
      const hasConsent = () => selectConsentedSensitiveWarnings(getState()).includes(labelId);
      if (!isSensitive || hasConsent()) return true;
      if (!(await askConsent()) || !isStillWanted()) return false;
      if (!hasConsent()) getStore().dispatch(addConsentedSensitiveWarning(labelId));
      return true;
    },
    reportFailure(step, error) {
      const { soundChecksum, type } = variant;
      if (step === "fetch")
        FirebaseCrashlyticsLogger.logTranslationSoundDownloadFailed(
          { labelId, cultureCode: culture, targetGender: type },
          error,
        );
      else if (step === "play")
        FirebaseCrashlyticsLogger.logTranslationPlayFailed(soundChecksum, culture);
      else
        FirebaseCrashlyticsLogger.logAppError(
          TRANSLATION_SOUND_LOAD_ERROR,
          `Failed to create new sound, fileName: ${soundChecksum}`,
          String(error),
        );
    },
    alertFailure(wasAskedFor, error) {
      // A missing network or loudspeaker isn't told again for each phrase that plays by itself.
      const isKnown =
        error instanceof NoSoundOutputError || network.current().isConnected === false;
      if (wasAskedFor || !isKnown) void alertGeneral(error);
    },
    alertMissing: alertMissingSound,
  };
}
