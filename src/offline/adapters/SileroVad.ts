/*
 * Marks packets of audio as speech or silence with a native model. The model is opened by one of
 * two factories, one for use in a pipeline and one for capturing, and belongs to the instance
 * until `dispose`.
 */
import { offlineAdapterIds } from "../catalogue/adapterIds";
import type { AudioPacket } from "../inference/inferenceOperations";
import { NativeInference } from "../inference/NativeInference";
import { open } from "../inference/sharedInference";
import type { AdapterContext, VoiceActivityDetector } from "./adapterContract";

/** Detects whether audio contains speech. */
export class SileroVad implements VoiceActivityDetector {
  readonly capability = "voiceActivityDetector";
  readonly #model: NativeInference;

  private constructor(model: NativeInference) {
    this.#model = model;
  }

  static async create({ files, signal, stage }: AdapterContext): Promise<SileroVad> {
    // The stage's own adapter id takes precedence; the default serves callers that have no stage.
    const adapterId = stage?.adapter ?? offlineAdapterIds.voiceActivityDetector;
    return new SileroVad(await open({ adapterId, files }, signal));
  }

  /** Loads a model of its own, since a session may be using the shared one at the same time. */
  static async createForCapture({
    files,
    signal,
  }: Pick<AdapterContext, "files" | "signal">): Promise<SileroVad> {
    const adapterId = offlineAdapterIds.voiceActivityDetector;
    return new SileroVad(await NativeInference.openDedicated({ adapterId, files }, signal));
  }

  async process(packet: AudioPacket): Promise<AudioPacket & { speech: boolean }> {
    // The signal from `create` covers only the opening of the model and isn't passed on here.
    const { speech } = await this.#model.run("process", packet);
    // Returns a copy, and replaces a `speech` flag that the packet already had.
    // `NativeTranscriptionSession` joins waiting packets only if neither is marked false.
    return { ...packet, speech };
  }

  dispose = (): Promise<void> => this.#model.dispose();
}
