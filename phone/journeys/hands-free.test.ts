import { expect, test } from "@jest/globals";
import { waysTogether } from "../../server/hubs/ways";
import { answer, control, press, see, seeSign, shown, waitFor } from "../app";
import { signIn } from "../signIn";
import { heardSounds, speak } from "../sound/room";

const question = { text: "Please hold on to the rail.", languageCode: "en-US" };
const reply = { text: "Me duele la cabeza mucho.", languageCode: "es-ES" };
const translations = [
  { text: question.text, target: "es", translatedText: "Agárrese a la barandilla." },
  { text: reply.text, target: "en", translatedText: "My head hurts a lot." },
];

/** The durations of all speech. Cues are shorter. */
const voices = () => heardSounds.map(({ ms }) => ms).filter((ms) => ms > 500);
const lengths = translations.map(({ translatedText }) => translatedText.length * 60);

test.each(waysTogether["hands-free"].map((ways) => ({ ways, hub: ways.join(", ") })))(
  "two speakers hear each other's translations, with a hub that $hub",
  async ({ ways }) => {
    await control.hubWays(ways);
    await control.texts(translations);
    await control.utterances([]);
    await signIn();
    await press("Live translate");
    await press("Hands-free");
    await press("Start hands-free conversation");
    await answer("Got it");
    await seeSign("hands-free-listening");
    for (const [at, said] of [question, reply].entries()) {
      // A preliminary text may be spoken before the final one, but never instead of it.
      const isSpoken = () => Math.abs((voices().at(-1) ?? 0) - lengths[at]!) < 50;
      // As people do: they think for a moment, and say it again if the line was cut meanwhile.
      while (!isSpoken()) {
        await control.utterances([said]);
        await new Promise((go) => machine.setTimeout(go, 1500));
        await speak(said.text);
        await waitFor(() => expect(isSpoken() || shown().includes("say it again")).toBe(true));
      }
      await see(translations[at]!.translatedText);
      await seeSign("hands-free-listening");
    }
  },
);
