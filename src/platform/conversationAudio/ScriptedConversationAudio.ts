import { Listeners } from "../Listeners";
import { pcmLevel, toPcm } from "#/platform/pcm/samples";
import type { CaptureListener, ConversationAudio, OverhearingListener, PcmPlayback } from "./types";

/** Spoken by a test's synthesizer: the sound is the text itself. */
export const soundOf = (text: string): Uint8Array => {
  const bytes = new TextEncoder().encode(text);
  return bytes.length % 2 === 0 ? bytes : new TextEncoder().encode(`${text} `);
};

/** A conversation's audio that a test speaks into. It notes what the people around it notice. */
export class ScriptedConversationAudio implements ConversationAudio, PcmPlayback {
  readonly events: string[] = [];
  isListening = false;
  isSuppressed = false;
  /** How long each stream plays. */
  playMs = 500;
  /** Replace it to refuse, or to keep somebody waiting. */
  onStart: () => Promise<void> = async () => {};
  readonly #listeners = new Listeners<Parameters<CaptureListener>>();
  readonly #overhearingListeners = new Listeners<Parameters<OverhearingListener>>();
  readonly #interruptionListeners = new Listeners<[whenBack: Promise<void>]>();
  readonly #lossListeners = new Listeners();
  readonly #streams = new Map<string, { text: string; end: (isCut: boolean) => void }>();

  /** 1 is full scale; speech begins at about 0.01. */
  hear(milliseconds: number, loudness = 0): void {
    if (!this.isListening) return;
    const samples = Array.from({ length: milliseconds * 16 }, (_, index) =>
      index % 2 ? loudness : -loudness,
    );
    const pcm = toPcm(samples);
    if (!this.isSuppressed) return this.#listeners.tell(pcm, pcmLevel(pcm));
    this.#overhearingListeners.tell(milliseconds, pcmLevel(pcm), this.#streams.size > 0);
  }

  /** A headset is pulled, and the device's own microphone hears on. */
  changeMicrophone(): void {
    this.#interruptionListeners.tell(Promise.resolve());
  }

  /** A call takes the microphone away. */
  loseMicrophone(): void {
    this.isListening = false;
    this.#lossListeners.tell();
  }

  async startCapture(): Promise<void> {
    await this.onStart();
    this.isListening = true;
    this.isSuppressed = false;
  }
  async stopCapture(): Promise<void> {
    this.#close();
  }
  async cancelCapture(): Promise<void> {
    this.#close();
  }
  async setOutboundAudioSuppressed(suppressed: boolean): Promise<void> {
    this.isSuppressed = suppressed;
  }
  async playGeneratedAudio(source: string): Promise<void> {
    this.events.push(`plays ${source}`);
  }
  async playResumeListeningCue(): Promise<void> {
    this.events.push("listens");
  }
  async playStopListeningCue({ situation }: { situation: string }): Promise<void> {
    this.events.push(situation);
  }
  async beginStreamingPlayback(): Promise<void> {}
  async endStreamingPlayback(): Promise<void> {}
  async cancelPlayback(): Promise<void> {
    for (const { end } of this.#streams.values()) end(true);
  }
  async cleanup(): Promise<void> {
    this.#close();
    await this.cancelPlayback();
  }

  onChunk(listener: CaptureListener): () => void {
    return this.#listeners.add(listener);
  }
  onOverheard(listener: OverhearingListener): () => void {
    return this.#overhearingListeners.add(listener);
  }
  onCaptureInterrupted(listener: (whenBack: Promise<void>) => void): () => void {
    return this.#interruptionListeners.add(listener);
  }
  onCaptureLost(listener: () => void): () => void {
    return this.#lossListeners.add(listener);
  }

  async playPcmStream(streamId: string): Promise<void> {
    const isCut = await new Promise<boolean>((end) =>
      this.#streams.set(streamId, { text: "", end }),
    );
    const text = this.#streams.get(streamId)!.text.trim();
    this.#streams.delete(streamId);
    this.events.push(isCut ? `cuts "${text}"` : `said "${text}"`);
  }
  async appendPcmStream(streamId: string, bytes: Uint8Array): Promise<void> {
    const stream = this.#streams.get(streamId);
    if (!stream) throw new Error("There is no such stream of sound");
    stream.text += new TextDecoder().decode(bytes);
  }
  async finishPcmStream(streamId: string): Promise<void> {
    const stream = this.#streams.get(streamId);
    setTimeout(() => stream?.end(false), this.playMs);
  }
  async cancelPcmStream(streamId: string): Promise<void> {
    this.#streams.get(streamId)?.end(true);
  }

  #close(): void {
    if (this.isListening) this.events.push("microphone off");
    this.isListening = false;
  }
}
