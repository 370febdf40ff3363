import { useEffect, useState } from "react";
import { requestMicrophonePermission } from "#/live_translate/microphone/microphonePermission";
import { RecordAudioPermissionState } from "#/live_translate/microphone/RecordAudioPermissionState";
import { SileroVad } from "#/offline/adapters/SileroVad";
import { getOfflineAdapterIds } from "#/offline/catalogue/adapterIds";
import { localExecutionError } from "#/offline/contract/LinguisticExecutionError";
import {
  createOfflinePipelineExecutor,
  offlineAvailability,
  offlineModelStore,
  offlineRegistry,
} from "#/offline/offlineRuntime";
import { selectCurrentOrganization } from "#/organization/accountSection";
import { createAudioSession } from "#/platform/audioSession/audioSession";
import { linguisticAudio, linguisticPcmAudio } from "#/platform/conversationAudio";
import { network } from "#/platform/network";
import { buildHubConnection } from "#/services/hubs/hubConnection";
import { getStore } from "#/state/storeHandle";
import { textNow } from "#/texts/eventTexts";
import { NativeAudioIO } from "./audio/NativeAudioIO";
import type { SpeechDetector } from "./audio/SpeechActivityCapture";
import { LinguisticOrchestrator } from "./LinguisticOrchestrator";
import { OnlinePipelineExecutor } from "./online/OnlinePipelineExecutor";
import { SelectedPipelineExecutor } from "./SelectedPipelineExecutor";
import { SpeechPlaybackQueue } from "./speech/SpeechPlaybackQueue";

/** Connects for the current organization. A lost connection ends the session. */
const createLinguisticConnection = () =>
  buildHubConnection(
    { path: "/hubs/linguistics" },
    selectCurrentOrganization(getStore().getState())?.id,
  );

const whyUnreachable = () =>
  network.current().isInternetReachable === false ? textNow("networkError") : undefined;

async function openSpeechDetector(): Promise<SpeechDetector> {
  const modelIds = offlineRegistry.modelsFor(getOfflineAdapterIds().voiceActivityDetector);
  const abort = new AbortController();
  let release = () => {};
  try {
    const lease = await offlineModelStore.acquire(modelIds);
    release = () => lease.release();
    const { signal } = abort;
    const detector = await SileroVad.createForCapture({ files: lease.files, signal });
    return {
      process: (packet) => detector.process(packet),
      dispose: () => {
        abort.abort();
        return detector.dispose().finally(release);
      },
    };
  } catch (error) {
    release();
    throw localExecutionError(error);
  }
}

function createLinguisticOrchestrator(): LinguisticOrchestrator {
  const audio = new NativeAudioIO({
    audio: linguisticAudio,
    player: linguisticPcmAudio,
    createSession: createAudioSession,
    requestPermission: async () =>
      (await requestMicrophonePermission()) === RecordAudioPermissionState.Granted,
    openSpeechDetector,
  });
  return new LinguisticOrchestrator({
    executor: new SelectedPipelineExecutor({
      online: () => new OnlinePipelineExecutor(createLinguisticConnection, whyUnreachable),
      offline: createOfflinePipelineExecutor,
    }),
    audio,
    speech: new SpeechPlaybackQueue(audio),
    offlineAvailability,
  });
}

/** Creates one orchestrator for the lifetime of the screen. */
export function useLinguisticOrchestrator(): LinguisticOrchestrator {
  const [orchestrator] = useState(createLinguisticOrchestrator);
  useEffect(() => () => void orchestrator.dispose(), [orchestrator]);
  return orchestrator;
}
