// @vitest-environment jsdom
import type { NavigationState, PartialState } from "@react-navigation/native";
import { describe, expect, it } from "vitest";
import { readAddress, writeAddress } from "./addresses";

/** The open screens, the topmost last, such as "GlobalTabs > TabHome > Dashboard, PlaylistExternal". */
function describeState(state: PartialState<NavigationState>): string {
  const names = state.routes.map(({ name }) => name);
  const inner = state.routes.at(-1)?.state;
  return names.join(", ") + (inner ? ` > ${describeState(inner)}` : "");
}

function paramsOf(state: PartialState<NavigationState>): object | undefined {
  const last = state.routes.at(-1);
  return last?.state ? paramsOf(last.state) : last?.params;
}

describe("addresses", () => {
  it.each([
    ["/", "GlobalTabs"],
    ["/settings", "Settings"],
    ["/profile", "Profile"],
    ["/profile/edit", "EditProfile"],
    ["/profile/verify-email", "VerifyEmail"],
    ["/target-language", "TargetLanguageSelector"],
    ["/library", "GlobalTabs > TabHome > Dashboard"],
    ["/library/target-language", "GlobalTabs > TabHome > Dashboard, TargetLanguageSelector"],
    [
      "/verified-phrases/target-language",
      "GlobalTabs > TabHome, TabSearch > Search, TargetLanguageSelector",
    ],
    ["/whats-new", "GlobalTabs > TabHome, TabSearch > Search, WhatsNew"],
    [
      "/live-translate/output",
      "GlobalTabs > TabHome, TabLiveTranslate > LiveTranslate, LiveTranslateOutput",
    ],
    ["/library/playlist/edit", "GlobalTabs > TabHome > Dashboard, EditPlaylist"],
  ])("%s opens %s, and is shown as its address", (address, opened) => {
    const state = readAddress(address);
    expect(describeState(state)).toBe(opened);
    expect(writeAddress(state)).toBe(address);
  });

  it.each([
    "/nothing/here",
    "/verified-phrases/whats-new",
    "/library/%E0%A4%A",
    "/%",
    "/Settings/x?y=%",
  ])("%s belongs to no screen, and stays in the address bar", (address) => {
    const state = readAddress(address);
    expect(describeState(state)).toBe("NoMatch");
    expect(writeAddress(state)).toBe(address);
  });

  it("never shows the address of another server", () => {
    expect(writeAddress(readAddress("//evil.example/x"))).toBe("/evil.example/x");
  });

  it.each([
    ["/library/playlist?playlistId=5", { playlistId: 5 }],
    [
      "/library/playlist/edit?playlistId=5&isClinicPlaylist=false",
      { playlistId: 5, isClinicPlaylist: false },
    ],
    [
      "/target-language?newLanguageId=7&targetLocale=ar-SY&labOfflineSupport=true",
      { newLanguageId: 7, targetLocale: "ar-SY", labOfflineSupport: true },
    ],
    ["/live-translate?selectedMode=handsFree", { selectedMode: "handsFree" }],
    [
      "/live-translate/output?cycleId=1767000000000&inputLanguageCode=ar-SY&inputRole=responder&labelId=401",
      {
        cycleId: 1_767_000_000_000,
        inputLanguageCode: "ar-SY",
        inputRole: "responder",
        labelId: 401,
      },
    ],
    [
      "/live-translate-input?cycleId=8&inputLanguageCode=es-ES",
      { cycleId: 8, inputLanguageCode: "es-ES" },
    ],
    [
      "/interpreter-service?serviceType=Custom&customTypeId=t1",
      { serviceType: "Custom", customTypeId: "t1" },
    ],
  ])("%s is read as typed params, and written from them", (address, params) => {
    const state = readAddress(address);
    expect(paramsOf(state)).toEqual(params);
    expect(writeAddress(state)).toBe(address);
  });

  it.each([
    ["/library/playlist?playlistId=five&screen=Search&params=x&tab=a&name=b", undefined],
    ["/?screen=TabSearch", undefined],
    ["/live-translate?selectedMode=other", undefined],
    ["/feedback?selectedType=BUG&sourceScene=Nowhere", { selectedType: "BUG" }],
  ])("%s only sets valid params that the screen takes", (address, params) => {
    expect(paramsOf(readAddress(address))).toEqual(params);
  });

  it("keeps spoken texts and unlisted params out of the address", () => {
    const params = { cycleId: 7, initialText: "Where does it hurt?", name: "LiveTranslateOutput" };
    const tab = { routes: [{ name: "LiveTranslate" }, { name: "LiveTranslateOutput", params }] };
    const tabs = {
      name: "GlobalTabs",
      state: { routes: [{ name: "TabLiveTranslate", state: tab }] },
    };
    expect(writeAddress({ routes: [tabs] })).toBe("/live-translate/output?cycleId=7");
  });

  it("shows the address of the screen beneath one that has none", () => {
    const playlist = { name: "PlaylistExternal", params: { playlistId: 5 } };
    const home = { routes: [{ name: "Dashboard" }, playlist, { name: "DeleteAccount" }] };
    const tabs = {
      name: "GlobalTabs",
      state: { type: "tab", routes: [{ name: "TabHome", state: home }] },
    };
    const picker = {
      name: "GlobalIconPicker",
      params: { playlistId: 5, currentIconUrl: "https://x" },
    };
    expect(writeAddress({ routes: [tabs, picker] })).toBe("/library/playlist?playlistId=5");
    expect(writeAddress({ routes: [{ name: "TutorialSelectPlaylist" }] })).toBe("/");
  });
});
