import { play, prepareToPlay } from "#/platform/audioPlayback";
import { showDialog } from "#/platform/dialog";
import { voice } from "#/platform/voice/voice";
import { isOnline } from "#/services/backendClient";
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
import { addDownloadedSound } from "../soundSections";
import type { SoundMeans } from "./PhraseSoundPlayer";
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
  return {
    voice,
    play: (turn, options) =>
      play(getSoundPath(variant), turn, { ...options, speed: selectSoundPlaySpeed(getState()) }),
    async isKept() {
      const isKept = await isSoundKept(sound);
      if (isKept) prepareToPlay(getSoundPath(variant));
      return isKept;
    },
    async fetch() {
      const fetched = await fetchSound(sound);
      if (fetched.outcome === "kept")
        getStore().dispatch(addDownloadedSound({ culture, checksum: variant.soundChecksum }));
      return fetched;
    },
    isOnline,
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
    alertFailure: () => void alertGeneral(),
  };
}
