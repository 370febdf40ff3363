/*
 * Translates between base languages and calls the model only where there is something to
 * translate. `prepare` and `translate` both reduce the direction with `directionOf`, which refuses
 * unsupported languages. A text that the model finds too long is halved, as often as needed, and
 * the translated parts are joined in order.
 */
import { offlineAdapterIds } from "../catalogue/adapterIds";
import { baseLanguage } from "#/texts/baseLanguage";
import { offlineModels } from "../catalogue/offlineModels";
import type { NativeInference } from "../inference/NativeInference";
import { open } from "../inference/sharedInference";
import type { AdapterContext, Direction, Translator } from "./adapterContract";
import { splitTranslation } from "./splitTranslation";

/** Translates texts. Those that are too long for the model are split. */
export class Small100 implements Translator {
  readonly capability = "translator";
  readonly #model: NativeInference;

  private constructor(model: NativeInference) {
    this.#model = model;
  }

  static async create({ files, signal }: AdapterContext): Promise<Small100> {
    return new Small100(await open({ adapterId: offlineAdapterIds.translator, files }, signal));
  }

  async prepare(wanted: Direction, signal: AbortSignal): Promise<void> {
    const direction = directionOf(wanted);
    // Equal base languages need no model: `en-GB` to `en-US` becomes `en` to `en`.
    if (direction.source !== direction.target) await this.#model.run("prepare", direction, signal);
  }

  async translate(text: string, wanted: Direction, signal: AbortSignal): Promise<string> {
    const direction = directionOf(wanted);
    // Returns the text as it is, including its white space. The direction has been checked by now,
    // so unsupported languages fail even for an empty text.
    if (direction.source === direction.target || text.trim() === "") return text;
    return this.#translatePart(text, direction, signal);
  }

  dispose = (): Promise<void> => this.#model.dispose();

  async #translatePart(text: string, direction: Direction, signal: AbortSignal): Promise<string> {
    try {
      return await this.#model.run("translate", { text, ...direction }, signal);
    } catch (error) {
      // The model itself decides what is too long; there is no estimate beforehand. Other errors,
      // such as a cancelled request, aren't retried.
      const halves = isTooLong(error) ? splitTranslation(text.trim()) : undefined;
      // Without a place to cut, the recursion ends with the model's error.
      if (!halves) throw error;
      // The halves are translated one after the other, and each may be halved again. If one fails
      // for good, the whole translation fails.
      const left = await this.#translatePart(halves.left, direction, signal);
      const right = await this.#translatePart(halves.right, direction, signal);
      // The separator replaces the white space at the joint: `<It hurts.> ` and `<Where? Here.> `
      // with a space between them give one space, not two.
      return left.trimEnd() + halves.separator + right.trimStart();
    }
  }
}

function directionOf({ source, target }: Direction): Direction {
  const model = offlineModels.find(({ id }) => id === offlineAdapterIds.translator);
  const direction = { source: baseLanguage(source), target: baseLanguage(target) };
  // Also throws if the catalogue has no such model, because `model?.languages` is then undefined.
  if (!Object.values(direction).every((language) => model?.languages.includes(language)))
    throw new Error("offline_languageUnsupported");
  return direction;
}

/**
 * Too long an output counts as well, since shorter parts also give shorter translations.
 */
const isTooLong = (error: unknown) =>
  error instanceof Error &&
  ["offline_inputTooLarge", "offline_outputTooLarge"].includes(error.message);
