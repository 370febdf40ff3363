const EDGE = 64;
const FASTEST = 12;

/** How far to scroll in this frame during a drag at `pointer`. The distance grows towards the edges. */
export function getEdgeStep(pointer: number, top: number, bottom: number): number {
  "worklet";
  const toTop = pointer - top;
  if (toTop < EDGE) return -Math.min(FASTEST, (EDGE - toTop) / 5);
  const toBottom = bottom - pointer;
  return toBottom < EDGE ? Math.min(FASTEST, (EDGE - toBottom) / 5) : 0;
}
