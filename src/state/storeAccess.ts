import { useDispatch, useSelector } from "react-redux";
import type { AppDispatch, RootState } from "#/state/RootState";

/** The one way for views to read state. Selectors must give a stored or memoised value, never a new one per call. */
export const useAppSelector = useSelector.withTypes<RootState>();
export const useAppDispatch = useDispatch.withTypes<AppDispatch>();
