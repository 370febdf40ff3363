import { Component, lazy, Suspense, useState, type ComponentType, type ReactNode } from "react";
import { LoadingScreen } from "./LoadingScreen";
import { ScreenLoadFailure } from "./ScreenLoadFailure";

type Load<Props> = () => Promise<ComponentType<Props>>;

class LoadError extends Error {}

const loadOnce = <Props,>(load: Load<Props>) =>
  lazy(() =>
    load().then(
      (screen) => ({ default: screen }),
      (cause: unknown) => {
        throw new LoadError("A screen could not be loaded", { cause });
      },
    ),
  );

type LazyScreen<Props> = ComponentType<Props> & {
  /** Fetches the code in advance, so that the screen opens at once. */
  preload: () => void;
};

/** A screen whose code is fetched when it is first opened: `lazyScreen(() => import("…").then((room) => room.Name))`. */
export function lazyScreen<Props extends object>(load: Load<Props>): LazyScreen<Props> {
  let Screen: ComponentType<Props> = loadOnce(load);
  function LazyScreen(props: Props) {
    // Once shown it stays the same view, or it would lose what it holds.
    const [Shown, setShown] = useState(() => Screen);
    const retry = () => {
      Screen = loadOnce(load);
      setShown(() => Screen);
    };
    return (
      <LoadBoundary onRetry={retry}>
        {() => (
          <Suspense fallback={<LoadingScreen />}>
            <Shown {...props} />
          </Suspense>
        )}
      </LoadBoundary>
    );
  }
  const preload = () => {
    load().then(
      (screen) => {
        Screen = screen;
      },
      // Asked for again when the screen is opened.
      () => undefined,
    );
  };
  return Object.assign(LazyScreen, { preload });
}

/** Catches failed loads only: what a screen itself throws concerns those above. */
class LoadBoundary extends Component<{ onRetry: () => void; children: () => ReactNode }> {
  override state: { error?: unknown } = {};
  static getDerivedStateFromError = (error: unknown) => ({ error });

  private readonly retry = () => {
    this.props.onRetry();
    this.setState({ error: undefined });
  };

  /** Resets the failure, so that the next visit tries again. */
  override componentWillUnmount() {
    if (this.state.error instanceof LoadError) this.props.onRetry();
  }

  override render() {
    const { error } = this.state;
    if (error === undefined) return this.props.children();
    if (error instanceof LoadError) return <ScreenLoadFailure onRetry={this.retry} />;
    throw error;
  }
}
