import { useDispatch, useSelector } from "react-redux";
import type { AppDispatch, RootState } from "#/state/RootState";

/**
 * A selector must not return a new object each time, or the view is redrawn at every change of the store.
 */
export const useAppSelector = useSelector.withTypes<RootState>();
export const useAppDispatch = useDispatch.withTypes<AppDispatch>();
