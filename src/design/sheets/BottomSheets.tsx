import { Component, Suspense, type ComponentType, type ReactNode } from "react";
import { useAppDispatch, useAppSelector } from "#/core/state/storeAccess";
import { alertGeneral } from "#/texts/generalAlert";
import { globalSheetNames, globalSheets, type GlobalSheetName } from "./globalSheets";

export type GlobalSheetViews = Partial<Record<GlobalSheetName, ComponentType>>;

/**
 * Draws the sheets whose flags are set. They belong to features, so the floor above hands them in:
 * `<BottomSheets sheets={{ GenderPicker: lazy(() => import("…")) }} />`.
 */
export function BottomSheets({ sheets }: { sheets: GlobalSheetViews }) {
  return globalSheetNames.map((name) => {
    const Sheet = sheets[name];
    return Sheet ? <GlobalSheet key={name} name={name} view={Sheet} /> : null;
  });
}

function GlobalSheet({ name, view: Sheet }: { name: GlobalSheetName; view: ComponentType }) {
  const isOpen = useAppSelector(globalSheets[name].isOpen);
  const dispatch = useAppDispatch();
  if (!isOpen) return null;
  return (
    <FailureBoundary
      onFailure={() => {
        dispatch(globalSheets[name].close());
        void alertGeneral();
      }}
    >
      <Suspense fallback={null}>
        <Sheet />
      </Suspense>
    </FailureBoundary>
  );
}

/** A sheet is loaded when first opened; without a connection that fails, and must not take the app along. */
class FailureBoundary extends Component<{ onFailure: () => void; children: ReactNode }> {
  override state = { hasFailed: false };
  static getDerivedStateFromError = () => ({ hasFailed: true });
  override componentDidCatch(error: Error) {
    console.error(error);
    this.props.onFailure();
  }
  override render() {
    return this.state.hasFailed ? null : this.props.children;
  }
}
