import type { ModelId } from "./adapterIds";

interface ReleasedFiles {
  /** The publisher's page. Empty if there is none. */
  source: string;
  /** The folder of the files at the publisher. Empty if they are on the company's own host. */
  address: string;
  /** Path, size and digest. */
  files: readonly [path: string, bytes: number, sha256: string][];
}

/** To be completed before a release with offline models. A file without a digest is never downloaded. */
export const releasedFiles: Record<ModelId, ReleasedFiles> = {
  "silero-vad-litert-6.2.3": {
    source: "",
    address: "",
    files: [["litert/silero_vad_16k.tflite", 1254896, ""]],
  },
  "parakeet-tdt-v3-litert": {
    source: "",
    address: "",
    files: [
      ["parakeet_tdt_nemo_decoder_step_int8_dynamic_litert.tflite", 27705640, ""],
      ["parakeet_tdt_nemo_encoder_cached_int8_dynamic_litert.tflite", 648784320, ""],
      ["parakeet_tdt_nemo_featurizer_int8_dynamic_litert.tflite", 262864, ""],
      ["parakeet_tdt_nemo_joint_step_int8_dynamic_litert.tflite", 6466576, ""],
      ["assets/token_vocab.bin", 78669, ""],
    ],
  },
  "supertonic-3-litert": {
    source: "",
    address: "",
    files: [
      ["duration_predictor.tflite", 3613952, ""],
      ["text_encoder.tflite", 35767224, ""],
      ["vector_estimator_L128.tflite", 255848272, ""],
      ["vocoder_L128.tflite", 101469692, ""],
      ["unicode_indexer.json", 277676, ""],
      ["tts.json", 8253, ""],
      ["voice_styles/M1.json", 291748, ""],
    ],
  },
  "small100-int8-litert": {
    source: "",
    address: "",
    files: [
      ["encoder.tflite", 290025184, ""],
      ["decoder.tflite", 188134128, ""],
    ],
  },
};
