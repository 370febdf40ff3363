import type { EnhancedStore, StoreEnhancer, ThunkDispatch, UnknownAction } from "@reduxjs/toolkit";

/** Each section adds its own part, at the end of its file. */
export interface RootState {
  entities: EntitiesState;
}
export interface EntitiesState {}

export type AppDispatch = ThunkDispatch<RootState, undefined, UnknownAction>;
export type AppStore = EnhancedStore<
  RootState,
  UnknownAction,
  [StoreEnhancer<{ dispatch: AppDispatch }>]
>;
