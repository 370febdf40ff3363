import type { AppState } from "#/platform/appState/types";
import type { KeepAwake } from "#/platform/keepAwake/types";
import type { Clock } from "#/platform/scheduling/clock";
import type { ConversationSettings } from "./ConversationMeans";
import type { HandsFreeStopReason } from "./conversationState";
import type { Id } from "#/services/records";

const LONGEST_CONVERSATION_MS = 20 * 60 * 1000;

interface SurroundingsMeans {
  clock: Clock;
  appState: Pick<AppState, "current" | "subscribe">;
  keepAwake: KeepAwake;
  getSettings(): Pick<ConversationSettings, "organizationId" | "sides">;
  watchSettings(onChange: () => void): () => void;
  onEnd(reason: HandsFreeStopReason): void;
}

/**
 * Ends a conversation when the app, the organization or the languages change, or after 20 minutes. Keeps the screen
 * on.
 */
export class Surroundings {
  #organizationId?: Id;
  #stopWatching: (() => void)[] = [];

  constructor(private readonly means: SurroundingsMeans) {}

  watch(): void {
    this.leave();
    const { clock, appState, keepAwake, getSettings, watchSettings, onEnd } = this.means;
    this.#organizationId = getSettings().organizationId;
    const checkApp = () => {
      if (appState.current() !== "active") onEnd("app_state_inactive");
    };
    this.#stopWatching = [
      clock.after(LONGEST_CONVERSATION_MS, () => onEnd("max_session_duration_reached")),
      appState.subscribe(checkApp),
      watchSettings(() => this.#checkSettings()),
      () => void keepAwake.deactivate(),
    ];
    void keepAwake.activate();
    checkApp();
  }

  #checkSettings(): void {
    const { organizationId, sides } = this.means.getSettings();
    // The organization may be known only after the start.
    this.#organizationId ??= organizationId;
    if (!sides) this.means.onEnd("languages_unavailable");
    else if (organizationId !== this.#organizationId) this.means.onEnd("organization_changed");
  }

  leave(): void {
    for (const stop of this.#stopWatching.splice(0)) stop();
  }
}
