// Animations take their real time, but their frames aren't drawn.
import { reactModule } from "../machine/modules";

interface Animation {
  type: "frames" | "spring" | "decay";
  frames?: number[];
  toValue?: number;
  iterations?: number;
}
type End = (result: { finished: boolean; value?: number; offset?: number }) => void;

const ignored = [
  "startOperationBatch",
  "finishOperationBatch",
  "createAnimatedNode",
  "updateAnimatedNodeConfig",
  "getValue",
  "startListeningToAnimatedNodeValue",
  "stopListeningToAnimatedNodeValue",
  "connectAnimatedNodes",
  "disconnectAnimatedNodes",
  "setAnimatedNodeValue",
  "setAnimatedNodeOffset",
  "flattenAnimatedNodeOffset",
  "extractAnimatedNodeOffset",
  "connectAnimatedNodeToView",
  "disconnectAnimatedNodeFromView",
  "restoreDefaultValues",
  "dropAnimatedNode",
  "addAnimatedEventToView",
  "removeAnimatedEventFromView",
  "addListener",
  "removeListeners",
];

for (const name of ["NativeAnimatedModule", "NativeAnimatedTurboModule"])
  reactModule(name, () => {
    const running = new Map<number, () => void>();
    return {
      ...Object.fromEntries(ignored.map((method) => [method, () => {}])),
      startAnimatingNode(id: number, _node: number, animation: Animation, end: End) {
        const ms = animation.frames ? animation.frames.length * (1000 / 60) : 400;
        const finish = (finished: boolean) => {
          running.delete(id);
          clearTimeout(timer);
          end({ finished, ...(finished && { value: animation.toValue, offset: 0 }) });
        };
        // An endless animation ends only when it is stopped.
        const timer = animation.iterations === -1 ? undefined : setTimeout(() => finish(true), ms);
        running.set(id, () => finish(false));
      },
      stopAnimation: (id: number) => running.get(id)?.(),
    };
  });
