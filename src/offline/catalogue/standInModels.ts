import type { ModelId } from "./adapterIds";

type File = readonly [path: string, bytes: number, sha256: string];

/** The content of the transcriber's first file: the sentences that it hears in turn, by base language. */
export interface StandInTranscriber {
  utterances: Record<string, readonly string[]>;
  /** Heard in all other languages. `{culture}` is replaced by the culture code. */
  otherwise: string;
}

/** The content of the translator's first file. */
export interface StandInTranslator {
  /** Each entry has the wordings of one sentence, by base language. The first one is used as the translation. */
  sentences: readonly Record<string, readonly string[]>[];
}

/**
 * The files that builds for the local server download instead of real models. The first one of each model is JSON for
 * a stand-in engine; the others only fill the store. The server generates them: when its sample sentences change, a
 * test tells the new sizes and digests.
 */
export const standInModels = {
  "silero-vad-litert-6.2.3": [
    [
      "litert/silero_vad_16k.tflite",
      40_000,
      "f4bc30b88501584bb0ae1eccfcc801eba3e967cca749f3318a78c97fccc89e71",
    ],
  ],
  "parakeet-tdt-v3-litert": [
    [
      "parakeet_tdt_nemo_decoder_step_int8_dynamic_litert.tflite",
      139,
      "c58c1ac17bd5dbbb87138567b6b7399a5622ddf4c44a31aa5f431ee955a9d81a",
    ],
    [
      "parakeet_tdt_nemo_encoder_cached_int8_dynamic_litert.tflite",
      12_000_000,
      "854f18adaca420f5af88720922d8c7d6c91f1ef23fbb17c06da77cabab2c484c",
    ],
    [
      "parakeet_tdt_nemo_featurizer_int8_dynamic_litert.tflite",
      60_000,
      "8e5426de0655d00f76a3b959e93798a54b4ac2b615a3f35283203426b3c77fef",
    ],
    [
      "parakeet_tdt_nemo_joint_step_int8_dynamic_litert.tflite",
      120_000,
      "e70f60d455be694d449cdae594b8b8cc27db2224aa92f30d820719a78718f1d8",
    ],
    [
      "assets/token_vocab.bin",
      30_000,
      "67c47b36b2f596966ef4e58193f27febc86cf7bf5eed29a8da7470b7cb0b1308",
    ],
  ],
  "supertonic-3-litert": [
    [
      "duration_predictor.tflite",
      2,
      "44136fa355b3678a1146ad16f7e8649e94fb4fc21fe77e8310c060f61caaff8a",
    ],
    [
      "text_encoder.tflite",
      80_000,
      "2cbabca6f12240985b35a89b082402914a942e4a09e3ae196174690d7e609dae",
    ],
    [
      "vector_estimator_L128.tflite",
      250_000,
      "570773d57c103ad354ebd386c6afef61c2a7492cb8649e5236123582528fcda0",
    ],
    [
      "vocoder_L128.tflite",
      150_000,
      "bb751b605c5457eadf056acceea72c655ba89fa9e5d0320d185e034b886d4ca9",
    ],
    [
      "unicode_indexer.json",
      40_000,
      "2f30647069a72207a8b2efd67e7bbd88db7ce7937ecadd725b8ec27a20135c1b",
    ],
    ["tts.json", 8_000, "c8fd0fdfa4bfd60b61b2eee6f8c26cc83fec8694a11776c871781da6003a84f3"],
    [
      "voice_styles/M1.json",
      60_000,
      "d42e48240e2662b37a3a09fae1c2d26da849f4c849c7161f9099a05710083dcd",
    ],
  ],
  "small100-int8-litert": [
    ["encoder.tflite", 8_474, "149a817bec5dd4aa5f514a47ea096fab7f3169a0cf89e4022096ad1013f9d67f"],
    ["decoder.tflite", 280_000, "db615803a8f8464e38e113d66caf53ddac4a99fff9bd8e22a282f529824e1819"],
  ],
} as const satisfies Record<ModelId, readonly File[]>;
