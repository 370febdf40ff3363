import { createSlice, type PayloadAction } from "@reduxjs/toolkit";
import type { RootState } from "#/state/RootState";

interface ModelLoadingEntry {
  /** One task for each model of the adapter that is loaded or being loaded. */
  tasks: Record<string, "loading" | "ready">;
  /** Why the last attempt to load a model failed. */
  errorCode?: string;
}

interface Task {
  adapter: string;
  task: string;
}

const initialState: Record<string, ModelLoadingEntry | undefined> = {};

const section = createSlice({
  name: "modelLoading",
  initialState,
  reducers: {
    modelLoadingStarted(state, { payload: { adapter, task } }: PayloadAction<Task>) {
      state[adapter] = { tasks: { ...state[adapter]?.tasks, [task]: "loading" } };
    },
    modelLoadingReady(state, { payload: { adapter, task } }: PayloadAction<Task>) {
      const entry = state[adapter];
      if (entry?.tasks[task]) entry.tasks[task] = "ready";
    },
    modelLoadingFailed(
      state,
      { payload: { adapter, task, errorCode } }: PayloadAction<Task & { errorCode: string }>,
    ) {
      const entry = state[adapter];
      if (!entry?.tasks[task]) return;
      delete entry.tasks[task];
      entry.errorCode = errorCode;
    },
    modelLoadingClosed(state, { payload: { adapter, task } }: PayloadAction<Task>) {
      const entry = state[adapter];
      if (!entry) return;
      delete entry.tasks[task];
      if (!entry.errorCode && Object.keys(entry.tasks).length === 0) delete state[adapter];
    },
  },
});

export const { modelLoadingStarted, modelLoadingReady, modelLoadingFailed, modelLoadingClosed } =
  section.actions;
export const modelLoadingReducer = section.reducer;

type ModelLoadingState = "idle" | "loading" | "failed" | "ready";

export function selectModelLoadingState(
  { modelLoading }: Pick<RootState, "modelLoading">,
  adapter: string,
): ModelLoadingState {
  const entry = modelLoading[adapter];
  const tasks = Object.values(entry?.tasks ?? {});
  if (tasks.includes("loading")) return "loading";
  if (entry?.errorCode) return "failed";
  return tasks.length > 0 ? "ready" : "idle";
}

export const selectModelLoadingError = (
  { modelLoading }: Pick<RootState, "modelLoading">,
  adapter: string,
): string | undefined => modelLoading[adapter]?.errorCode;

declare module "#/state/RootState" {
  interface RootState {
    modelLoading: ReturnType<typeof modelLoadingReducer>;
  }
}
