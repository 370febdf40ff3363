// @vitest-environment jsdom
import { expect, it, vi } from "vitest";
import { createAppStore } from "#/core/createAppStore";
import { files } from "#/platform/files";
import { keptSounds } from "#/platform/keptSounds";
import { recordingsFolder } from "./microphone/recordingStorage";
import { spokenWordsSaga } from "./spokenWordsSaga";

it("deletes recordings and generated speech at a sign-out", async () => {
  const sounds = new Set<string>();
  // A set stands in for the browser's object URLs: creating one adds an address such as blob:0 and
  // revoking removes it, so an empty set means that no sound is left.
  URL.createObjectURL = () => {
    const address = `blob:${sounds.size}`;
    sounds.add(address);
    return address;
  };
  URL.revokeObjectURL = (address) => void sounds.delete(address);
  const { store, runSaga } = createAppStore();
  runSaga(spokenWordsSaga);
  await keptSounds.keep(new Uint8Array(4));
  await files.write(`${recordingsFolder}/turn.wav`, "said");

  store.dispatch({ type: "auth/signOut" });
  // The dispatch doesn't wait for the deletion, so the check is repeated until the file is gone.
  await vi.waitFor(async () =>
    expect(await files.exists(`${recordingsFolder}/turn.wav`)).toBe(false),
  );
  expect(sounds.size).toBe(0);
});
