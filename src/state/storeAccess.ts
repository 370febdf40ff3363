import { useDispatch, useSelector } from "react-redux";
import type { AppDispatch, RootState } from "#/state/RootState";

/**
 * The one way for views to read state. A selector that gives a new object each time would redraw the view each time.
 */
export const useAppSelector = useSelector.withTypes<RootState>();
export const useAppDispatch = useDispatch.withTypes<AppDispatch>();
