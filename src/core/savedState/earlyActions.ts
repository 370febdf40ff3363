import {
  createAction,
  type Action,
  type Reducer,
  type StoreEnhancer,
  type UnknownAction,
} from "@reduxjs/toolkit";
import { isOutdatedGuess } from "#/state/guesses";
import { signOut } from "#/state/signOut";
import type { RootState } from "#/state/RootState";
import { isSavedKey } from "./savedSections";

/** Changes the state as a whole, with what has been read of it. */
export const stateRestored = createAction<(state: object) => object>("savedState/restored");

/** What was done since the start and belongs to the saved state, as long as not all of that is there. */
export interface EarlyActions {
  earlyActions: UnknownAction[];
  /** Does them again on saved state that comes late, after what former runs have left to do. */
  redo(saved: object, former: UnknownAction[]): object;
  forgetEarlyActions(): void;
}

/** Also what changes nothing now: it may change what is saved. */
function belongsToSavedState({ type }: Action): boolean {
  const section = type.split("/")[0]!;
  return section === "auth" || isSavedKey(section);
}

/** Who is signed in. */
export function ownerOf(state: object): string | undefined {
  const { userInfo } = (state as RootState).account;
  return userInfo ? String(userInfo.id) : undefined;
}

/** Whoever has signed in before the former user's state came must not find it in their own. */
function redoOne<State extends object>(
  reducer: Reducer<State, UnknownAction>,
  state: State,
  action: UnknownAction,
): State {
  if (isOutdatedGuess(action, state as unknown as RootState)) return state;
  const next = reducer(state, action);
  const [before, after] = [ownerOf(state), ownerOf(next)];
  const isOther = before !== undefined && after !== undefined && before !== after;
  return isOther ? reducer(reducer(state, signOut()), action) : next;
}

/**
 * Lets the saved state take its place in one step, however late it comes: what has been done meanwhile is done again
 * on top of it.
 */
export const withEarlyActions: StoreEnhancer<EarlyActions> =
  (createStore) => (reducer, initial) => {
    const earlyActions: UnknownAction[] = [];
    let isEarly = true;
    const plain = reducer as unknown as Reducer<object, UnknownAction>;

    const remembering = (state: object | undefined, action: Action) => {
      if (state && stateRestored.match(action)) return action.payload(state);
      const next = plain(state, action as UnknownAction);
      if (isEarly && state && belongsToSavedState(action))
        earlyActions.push(action as UnknownAction);
      return next;
    };
    const store = createStore(remembering as unknown as typeof reducer, initial);
    const redo = (saved: object, former: UnknownAction[]) =>
      [...former, ...earlyActions].reduce((state, action) => redoOne(plain, state, action), saved);
    const forgetEarlyActions = () => {
      isEarly = false;
      earlyActions.length = 0;
    };
    return { ...store, earlyActions, redo, forgetEarlyActions };
  };
