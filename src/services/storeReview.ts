/*
 * Decides whether the platform may be asked to show a review prompt, and stores the time when one
 * was shown. The automatic path waits for a short timer, then goes through the same check as a
 * direct call. A static flag and a static timer are shared by all callers, so one request runs at
 * a time and one prompt is planned at most. On the web no prompt is requested.
 */
import { storage } from "#/platform/storage";
import { storeReview } from "#/platform/storeReview";
import { isWebBuild } from "#/platform/target";

const LAST_PROMPT_KEY = "@appReview:lastPromptAt";
const COOLDOWN_MS = 48 * 60 * 60 * 1000;
const PROMPT_DELAY_MS = 1000;

const noOp = () => {};

interface ReviewPromptOptions {
  /**
   * Skips the check of the last prompt, but a prompt shown this way still starts a new cooldown.
   */
  bypassCooldown?: boolean;
  fallbackToStoreListing?: boolean;
}

/** Asks for a review of the app, at most once in 48 hours. */
export class AppRater {
  static scheduledPromptTimeout: ReturnType<typeof setTimeout> | null = null;
  static reviewRequestInFlight = false;

  static async promptForReview(options: ReviewPromptOptions = {}): Promise<boolean> {
    if (isWebBuild || AppRater.reviewRequestInFlight) return false;
    // Set before the first `await`, so a second call made meanwhile returns false. The `finally`
    // frees it after an error too.
    AppRater.reviewRequestInFlight = true;
    try {
      if (!options.bypassCooldown && !(await AppRater.isEligibleForAutomaticPrompt())) return false;
      // The store page is tried only if the in-app request gave false and the caller allowed it.
      // If neither appears, no time is stored and the next call may ask again.
      const isShown =
        (await storeReview.requestInAppReview()) ||
        (options.fallbackToStoreListing === true && (await storeReview.openStoreListing()));
      if (isShown) await AppRater.recordPromptAttempt();
      return isShown;
    } finally {
      AppRater.reviewRequestInFlight = false;
    }
  }

  /** Asks a moment after the sound has ended. Another call restarts the delay. */
  static scheduleAutomaticPrompt(): void {
    if (isWebBuild) return;
    AppRater.clearScheduledPrompt();
    AppRater.scheduledPromptTimeout = setTimeout(() => {
      AppRater.scheduledPromptTimeout = null;
      AppRater.promptForReview().catch(noOp);
    }, PROMPT_DELAY_MS);
  }

  /** Opens the app's page in the store. Gives whether it opened. */
  static async rate(onOpened: () => void = noOp): Promise<boolean> {
    const isOpen = await storeReview.openStoreListing();
    if (isOpen) onOpened();
    return isOpen;
  }

  static clearScheduledPrompt(): void {
    if (AppRater.scheduledPromptTimeout !== null) clearTimeout(AppRater.scheduledPromptTimeout);
    AppRater.scheduledPromptTimeout = null;
  }

  static async getLastPromptedAt(): Promise<number | null> {
    const text = await storage.getItem(LAST_PROMPT_KEY);
    const time = text === null ? Number.NaN : Number(text);
    return Number.isFinite(time) ? time : null;
  }

  static async isEligibleForAutomaticPrompt(): Promise<boolean> {
    const promptedAt = await AppRater.getLastPromptedAt();
    // A missing or unreadable time and 0 all allow a prompt. After 47.9 hours 172,440,000 ms have
    // passed, less than the 172,800,000 needed.
    return !promptedAt || Date.now() - promptedAt >= COOLDOWN_MS;
  }

  static recordPromptAttempt(): Promise<void> {
    return storage.setItem(LAST_PROMPT_KEY, String(Date.now()));
  }
}
