// @vitest-environment jsdom
import { expect, it } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { Watched } from "#/platform/Watched";
import { publishStore } from "#/state/storeHandle";
import { hideTranslation, playOrStopShown, showTranslation } from "./shownTranslation";

const { store } = createAppStore();
const viewer = () => store.getState().ui.fullscreenViewer;

function createPlayer() {
  const pressed: string[] = [];
  const state = new Watched({ canPlay: true, isLoading: false, isPlaying: false });
  const playOrStop = () => void pressed.push("playOrStop");
  return { state, pressed, playOrStop, stop: () => void pressed.push("stop") };
}
type Player = ReturnType<typeof createPlayer>;
const change = ({ state }: Player, to: Partial<ReturnType<typeof state.get>>) =>
  state.set({ ...state.get(), ...to });

publishStore(store);

it("shows the state of the shown translation's player, not of others", () => {
  const [first, second] = [createPlayer(), createPlayer()];
  change(first, { isPlaying: true });
  showTranslation({ activeTab: "translation", translationText: "uno" }, first);
  expect(viewer()).toMatchObject({ translationText: "uno", isPlaybackActive: true });
  showTranslation({ activeTab: "translation", translationText: "dos" }, second);
  change(first, { isPlaying: false, isLoading: true });
  expect(viewer()).toMatchObject({ isPlaybackActive: false, isPlaybackLoading: false });
  change(second, { isLoading: true });
  expect(viewer().isPlaybackLoading).toBe(true);
  expect([playOrStopShown(), second.pressed]).toEqual([false, []]);
  change(second, { isLoading: false, canPlay: false });
  expect(viewer()).toMatchObject({ hasPlaybackControl: false, isPlaybackLoading: false });
  hideTranslation();
});

it("stops its own player when it closes, and no other", () => {
  const player = createPlayer();
  showTranslation({ activeTab: "translation" }, player);
  expect([playOrStopShown(), player.pressed]).toEqual([true, ["playOrStop"]]);
  change(player, { isPlaying: true });
  hideTranslation();
  expect([viewer().visible, player.pressed]).toEqual([false, ["playOrStop", "stop"]]);

  change(player, { isPlaying: false });
  showTranslation({ activeTab: "translation" }, player);
  hideTranslation();
  change(player, { isPlaying: true });
  expect(viewer().isPlaybackActive).toBe(false);
  expect(player.pressed).toEqual(["playOrStop", "stop"]);

  showTranslation({ activeTab: "image" }, null);
  expect([viewer().hasPlaybackControl, playOrStopShown()]).toEqual([false, false]);
});
