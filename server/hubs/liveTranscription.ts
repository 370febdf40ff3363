/*
 * Gives each streamed call a listener of its own and sends what it hears to the client as partial
 * or final texts. Stream items are decoded from Base64 on their way to the listener.
 */
import type { HubDependencies } from "../contracts";
import type { Call, HubConnection, Room } from "./hubConnection";
import { Listener, type Heard } from "./listener";
import { bytesOf, HubError } from "./protocol";

/** Speech input: sound of one language in, its text out. */
export function liveTranscription(
  connection: HubConnection,
  { utterances }: HubDependencies,
): Room {
  const listeners: Listener[] = [];

  function streamAudioChunk({ args: [culture], streams: [stream] }: Call): void {
    if (typeof culture !== "string" || !culture || !stream)
      throw new HubError("StreamAudioChunk needs a culture code and a stream");
    const { ways } = connection;
    const tell = ({ text, final }: Heard) => {
      connection.send(final ? "RecognizedSpeech" : "RecognizingSpeech", text);
      if (ways.has("hasEmptyTexts")) connection.send("RecognizedSpeech", "");
    };
    // No ending silence is passed, so an utterance ends 300 ms after its last word, even in noise.
    const listener = new Listener(utterances, [culture], tell, { ways });
    listeners.push(listener);
    stream.item = (item) => listener.hear(bytesOf(item));
  }

  return {
    methods: new Map([
      ["StreamAudioChunk", streamAudioChunk],
      ["StartSession", () => {}],
    ]),
    // Forgetting stops the timers, so no text is sent after the connection has closed.
    closed: () => listeners.forEach((listener) => listener.forget()),
  };
}
