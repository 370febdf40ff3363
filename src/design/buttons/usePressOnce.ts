import { useRef } from "react";

/** While what a press started is still under way (a promise), further presses are ignored. */
export function usePressOnce(onPress?: () => unknown): () => void {
  const underWay = useRef(false);
  return () => {
    if (underWay.current) return;
    const result = onPress?.();
    if (!(result instanceof Promise)) return;
    underWay.current = true;
    const finish = () => {
      underWay.current = false;
    };
    result.then(finish, finish);
  };
}
