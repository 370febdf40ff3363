/*
 * Drives the linguistics hub through a real client, from `initialize` to the events it sends back.
 * The `lab` helper opens a connection, starts a pipeline and returns the growing list of events
 * together with a `send` that stamps the session's identity on each message. The tests then cover
 * typed text, spoken text, the switchable ways, superseding and cancelling. Runs go on after
 * `Send` is answered, so later events are awaited with `soon`, while those due before the answer
 * are checked at once.
 */
import { describe, expect, it } from "vitest";
import { frames, loud, soon, startHubs } from "./testHubs";

const server = startHubs();

describe("linguistics", () => {
  const english = { cultureCode: "en-US", translationCode: "en" };
  const swedish = { cultureCode: "sv-SE", translationCode: "sv" };
  const identity = { interactionId: "i", attemptId: "a", pipelineId: "lab-online" };
  // Both directions are offered, so the language of the text decides which one applies: Swedish
  // text comes out in English and the other way round.
  const directions = [
    { source: english, target: swedish },
    { source: swedish, target: english },
  ];

  async function lab(inputs: object[], stages: object[]) {
    const client = server.clientFor("linguistics");
    const events: Record<string, unknown>[] = [];
    // Registered before the connection starts, so that no event can arrive unheard.
    client.on("LinguisticEvent", (event) => events.push(event));
    await client.start();
    // The identity is spread last and has to equal that of `initialize`, or the hub rejects the
    // message as belonging to another session.
    const send = (message: object) => client.invoke("Send", { ...message, ...identity });
    await send({
      type: "initialize",
      protocolVersion: 1,
      pipeline: { id: "lab-online", version: 1, inputs, stages, outputs: [] },
    });
    return { events, send };
  }

  /** Transcribes and translates speech. */
  const labThatHears = () =>
    lab(
      [{ id: "audio", type: "audio" }],
      [
        {
          id: "transcriber",
          input: "audio",
          adapter: "azure-diarizer-transcriber-v1",
          languagePair: [english],
        },
        { id: "translator", input: "transcriber", adapter: "azure-translator-v1", directions },
      ],
    );

  it("detects, translates and speaks a typed text", async () => {
    const { events, send } = await lab(
      [
        { id: "text", type: "text" },
        { id: "sourceSegment", type: "text" },
      ],
      [
        {
          id: "languageTextDetector",
          input: "text",
          adapter: "azure-text-language-detector-v1",
          languagePair: [english, swedish],
        },
        { id: "translator", input: "sourceSegment", adapter: "azure-translator-v1", directions },
        { id: "synthesizer", input: "translator", adapter: "azure-synthesizer-v1" },
      ],
    );
    // `text` feeds nothing but the detector, so this operation has a single output. The translator
    // and the synthesizer hang on `sourceSegment` and stay idle.
    await send({
      type: "input",
      input: { inputId: "text", value: { text: "Hej" }, operationId: "A" },
    });
    // The same object is expected twice: first as the output of the stage, then inside the result
    // of the completed operation.
    const detected = {
      stageId: "languageTextDetector",
      value: { text: "Hej" },
      audioChunkCount: 0,
      languageDetection: { language: "sv", score: 0.9 },
    };
    await soon(() =>
      expect(events).toEqual([
        {
          type: "output",
          operationId: "A",
          stageId: "languageTextDetector",
          output: detected,
          ...identity,
        },
        {
          type: "complete",
          operationId: "A",
          result: { operationId: "A", outputs: [detected] },
          ...identity,
        },
      ]),
    );

    // Empties the array in place, because the client's handler keeps pushing to this same one.
    events.length = 0;
    // The language is given here since this input goes past the detector. `segmentId` and
    // `revision` are accepted, but the hub doesn't pass them on to the run.
    const value = {
      text: "Hej",
      language: "sv-SE",
      segmentId: "segment:1",
      revision: 1,
      final: true,
    };
    await send({ type: "input", input: { inputId: "sourceSegment", value, operationId: "B" } });
    await soon(() => expect(events.at(-1)?.type).toBe("complete"));
    const chunks = events.filter(({ type }) => type === "audio");
    // The sequence numbers must equal the positions 0, 1, 2 and so on, which proves that no chunk
    // is lost, doubled or out of order. Joined, the chunks make 11 × 60 × 48 = 31,680 bytes, as a
    // millisecond at 24 kHz has 24 samples of two bytes.
    expect(chunks.map(({ sequence }) => sequence)).toEqual([...chunks.keys()]);
    // 11 characters of 60 ms at 24 kHz.
    expect(
      Buffer.concat(chunks.map(({ data }) => Buffer.from(String(data), "base64"))),
    ).toHaveLength(11 * 60 * 48);
    const translated = {
      text: "Hej [sv en]",
      language: "en-US",
      latencies: { translationMs: expect.any(Number) },
    };
    expect(events.at(-1)).toMatchObject({
      result: {
        operationId: "B",
        outputs: [
          { stageId: "translator", value: translated, audioChunkCount: 0 },
          { stageId: "synthesizer", value: translated, audioChunkCount: chunks.length },
        ],
      },
    });
  });

  it("runs an operation for each partial text, and for the final one before a pause is confirmed", async () => {
    const { events, send } = await lab(
      [{ id: "audio", type: "audio" }],
      [
        {
          id: "transcriber",
          input: "audio",
          adapter: "azure-diarizer-language-transcriber-v1",
          languagePair: [english, swedish],
        },
        { id: "translator", input: "transcriber", adapter: "azure-translator-v1", directions },
        { id: "synthesizer", input: "translator", adapter: "azure-synthesizer-v1" },
      ],
    );
    const audio = (sequence: number) =>
      send({
        type: "audio",
        inputId: "audio",
        sequence,
        data: frames(loud, 10).toString("base64"),
      });
    await audio(0);
    await audio(1);
    // Chunks 0 and 1 were taken, so 2 is due. The refused chunk isn't counted, which is why the
    // pause below can still name 1 as the last.
    await expect(audio(3)).rejects.toThrow("Sound 2");
    // The final text is already among the events when this call returns, so the wordings are read
    // without waiting.
    await send({ type: "inputPaused", inputId: "audio", lastSequence: 1 });
    const wordings = events.filter(
      ({ stageId, type }) => type === "output" && stageId === "transcriber",
    );
    // One chunk gives 200 ms and the first partial text, the second chunk gives another, and the
    // pause makes the text final at 400 ms. The revision rises through all three, as they belong
    // to one utterance.
    expect(wordings.map(({ output }) => (output as { value: object }).value)).toMatchObject([
      {
        text: "Where",
        revision: 1,
        final: false,
        language: "en-US",
        offsetMs: 0,
        durationMs: 200,
        speakerId: "Guest-1",
      },
      { text: "Where does", revision: 2, final: false },
      { text: "Where does it hurt?", revision: 3, final: true, durationMs: 400 },
    ]);
    // Three wordings with three different ids show that no operation is reused for a newer text.
    expect(new Set(wordings.map(({ operationId }) => operationId)).size).toBe(3);
    // A superseded operation ends with a failure, so three completions mean that all of them ran
    // to their end.
    await soon(() => expect(events.filter(({ type }) => type === "complete")).toHaveLength(3));
    // Only the final text is spoken.
    expect(
      new Set(events.filter(({ type }) => type === "audio").map(({ operationId }) => operationId)),
    ).toEqual(new Set([wordings[2]?.operationId]));
    await send({ type: "cancelSession" });
  });

  it("can answer late, delay the last text, and send its results only at the end", async () => {
    server.hubs.behave(["answersLate", "hasLateTexts", "hasResultsAtTheEnd", "sendsNulls"]);
    const { events, send } = await labThatHears();
    const before = Date.now();
    await send({
      type: "audio",
      inputId: "audio",
      sequence: 0,
      data: frames(loud, 10).toString("base64"),
    });
    // With `answersLate` the answer to the sound itself is held back, so the time is taken around
    // the call.
    expect(Date.now() - before).toBeGreaterThan(900);
    await send({ type: "inputPaused", inputId: "audio", lastSequence: 0 });
    // Two events per operation, because `hasResultsAtTheEnd` leaves out the translator's own
    // output. The final text is still to come, although the pause has been answered.
    expect(events).toMatchObject([{ output: { value: { text: "Where" } } }, { type: "complete" }]);
    await soon(() => expect(events).toHaveLength(4));
    // The translation shows up as the second output of the result. `languageDetection` is null
    // rather than absent because of `sendsNulls`.
    expect(events.slice(2)).toMatchObject([
      { output: { value: { final: true }, languageDetection: null } },
      { type: "complete", result: { outputs: [{}, { value: { language: "sv-SE" } }] } },
    ]);
  });

  it.each([
    ["a newer one came", false],
    ["a script says so", true],
  ])("supersedes a partial text when %s", async (_, superseded) => {
    const { events, send } = await labThatHears();
    server.utterances.script([{ text: "One two", translatedText: "Ett två", superseded }]);
    // "One" is made so slow that it is still being translated when "One two" arrives, which then
    // supersedes it. In the other case the script's flag does this without any delay.
    if (!superseded) server.slow.set("One", 60_000).set("One two", 1);
    for (const sequence of [0, 1])
      await send({
        type: "audio",
        inputId: "audio",
        sequence,
        data: frames(loud, 10).toString("base64"),
      });
    await send({ type: "inputPaused", inputId: "audio", lastSequence: 1 });
    await soon(() => expect(events.at(-1)?.type).toBe("complete"));
    const [first] = events;
    // The first event belongs to the partial text. Its operation must stop at the failure, with
    // neither a translation nor a completion.
    expect(events.filter(({ operationId }) => operationId === first?.operationId)).toMatchObject([
      { type: "output", stageId: "transcriber" },
      { type: "failure", code: "operation_superseded" },
    ]);
    expect(events.at(-1)).toMatchObject({
      result: { outputs: [{ stageId: "transcriber" }, { value: { text: "Ett två" } }] },
    });
  });

  it("reports nothing more of a cancelled operation, and adds what a test leaves out of an event", async () => {
    const { events, send } = await lab(
      [{ id: "text", type: "text" }],
      [{ id: "translator", input: "text", adapter: "azure-translator-v1", directions }],
    );
    // The delay keeps operation A unfinished until its cancellation arrives.
    server.slow.set("Slow", 100);
    const input = (text: string, operationId: string) =>
      send({
        type: "input",
        input: { inputId: "text", value: { text, language: "en-US" }, operationId },
      });
    await input("Slow", "A");
    await send({ type: "cancelOperation", operationId: "A" });
    await input("Slow", "B");
    // B starts after A with the same delay, so anything A still had to report would have come by
    // now.
    await soon(() => expect(events.at(-1)).toMatchObject({ type: "complete", operationId: "B" }));
    expect(events.filter(({ operationId }) => operationId === "A")).toEqual([]);

    const failure = { type: "failure", code: "broken" };
    server.hubs.send("linguistics", "LinguisticEvent", [failure]);
    // Leaving out `operationId` gets the newest one, here B, whereas an explicit null removes the
    // field from the event.
    server.hubs.send("linguistics", "LinguisticEvent", [{ ...failure, operationId: null }]);
    await soon(() =>
      expect(events.slice(-2)).toEqual([
        { ...failure, ...identity, operationId: "B" },
        { ...failure, ...identity },
      ]),
    );
  });
});
