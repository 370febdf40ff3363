import type { HandsFreeStopReason } from "./conversationState";

const pressed: HandsFreeStopReason[] = ["stop_pressed", "done_pressed"];
const leaving: HandsFreeStopReason[] = [
  "screen_blur",
  "manual_input_navigation",
  "mode_switch_hands_on",
  "source_selector",
  "target_selector",
  "languages_unavailable",
  "organization_changed",
  "app_state_inactive",
];

/** Tells whether the user ended the conversation, left it for something else, or wanted neither. */
export function endingOf(reason: HandsFreeStopReason): "pressed" | "leaving" | "unwanted" {
  if (pressed.includes(reason)) return "pressed";
  return leaving.includes(reason) ? "leaving" : "unwanted";
}
