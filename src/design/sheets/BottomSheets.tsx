import { Component, useEffect, useState, type ComponentType, type ReactNode } from "react";
import { useAppSelector } from "#/state/storeAccess";
import { getStore } from "#/state/storeHandle";
import { StillLoading } from "#/design/overlays/StillLoading";
import { alertGeneral } from "#/texts/generalAlert";
import { globalSheetNames, globalSheets, type GlobalSheetName } from "./globalSheets";

type LoadSheet = () => Promise<ComponentType>;
export type GlobalSheetViews = Partial<Record<GlobalSheetName, LoadSheet>>;

/**
 * Draws the sheets whose flags are set. They belong to features, so the floor above hands them in:
 * `<BottomSheets sheets={{ GenderPicker: () => import("…").then((room) => room.GenderPicker) }} />`.
 */
export function BottomSheets({ sheets }: { sheets: GlobalSheetViews }) {
  return globalSheetNames.map((name) => {
    const load = sheets[name];
    return load ? <GlobalSheet key={name} name={name} load={load} /> : null;
  });
}

/** Answers as if the user had closed the sheet. */
function giveUp(name: GlobalSheetName) {
  const { close, getOnCancel } = globalSheets[name];
  const onCancel = getOnCancel?.();
  getStore().dispatch(close());
  onCancel?.();
}

function GlobalSheet({ name, load }: { name: GlobalSheetName; load: LoadSheet }) {
  const isOpen = useAppSelector(globalSheets[name].isOpen);
  const [Sheet, setSheet] = useState<ComponentType>();

  // Fetched when first opened. Without a connection that fails; the next opening tries again.
  const isMissing = isOpen && !Sheet;
  useEffect(() => {
    if (!isMissing) return;
    let isWanted = true;
    load().then(
      (view) => setSheet(() => view),
      () => {
        if (!isWanted) return;
        giveUp(name);
        void alertGeneral();
      },
    );
    return () => {
      isWanted = false;
    };
  }, [isMissing, load, name]);

  if (!isOpen) return null;
  if (!Sheet) return <StillLoading onCancel={() => giveUp(name)} />;
  return (
    <FailureBoundary
      onFailure={() => {
        giveUp(name);
        void alertGeneral();
      }}
    >
      <Sheet />
    </FailureBoundary>
  );
}

/** Catches errors of a sheet, so that the app goes on. */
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
