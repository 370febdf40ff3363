import type { Action, Reducer, StoreEnhancer, UnknownAction } from "@reduxjs/toolkit";
import { selectUserId } from "#/organization/accountSection";
import { isOutdatedGuess } from "#/state/guesses";
import type { RootState } from "#/state/RootState";
import { signOut } from "#/state/signOut";
import { replaceState } from "./replaceState";
import { isSavedKey } from "./savedSections";

/** Actions that came before the saved state was read. They are applied to it once it is there. */
export interface EarlyActions {
  earlyActions: UnknownAction[];
  /** Applies them to the saved state, behind those that a former run has left. */
  redo(saved: RootState, former: UnknownAction[]): RootState;
  forgetEarlyActions(): void;
}

/** Asks for the section alone: an action that changes nothing now may change what is saved. */
function belongsToSavedState({ type }: Action): boolean {
  const section = type.split("/")[0]!;
  return section === "auth" || isSavedKey(section);
}

function redoOne(
  reducer: Reducer<RootState, UnknownAction>,
  state: RootState,
  action: UnknownAction,
): RootState {
  if (isOutdatedGuess(action, state)) return state;
  const next = reducer(state, action);
  const [before, after] = [selectUserId(state), selectUserId(next)];
  const isOther = before !== undefined && after !== undefined && before !== after;
  // The saved state is a former user's: the one who has signed in meanwhile must not find it.
  return isOther ? reducer(reducer(state, signOut()), action) : next;
}

/** Lets the saved state take its place in one step, however late it comes, without losing what was done meanwhile. */
export const withEarlyActions: StoreEnhancer<EarlyActions> =
  (createStore) => (reducer, initial) => {
    const earlyActions: UnknownAction[] = [];
    let isEarly = true;
    const plain = reducer as unknown as Reducer<RootState, UnknownAction>;

    const remembering = (state: RootState | undefined, action: UnknownAction) => {
      if (state && replaceState.match(action)) return action.payload(state);
      if (isEarly && state && belongsToSavedState(action)) earlyActions.push(action);
      return plain(state, action);
    };
    const store = createStore(remembering as unknown as typeof reducer, initial);
    const redo = (saved: RootState, former: UnknownAction[]) =>
      [...former, ...earlyActions].reduce((state, action) => redoOne(plain, state, action), saved);
    const forgetEarlyActions = () => {
      isEarly = false;
      earlyActions.length = 0;
    };
    return { ...store, earlyActions, redo, forgetEarlyActions };
  };
