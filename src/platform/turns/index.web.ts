/** Runs one step after the other. In between, the browser hands over what has been asked for before. */
export function inTurns(steps: (() => void)[]): void {
  const { port1, port2 } = new MessageChannel();
  const next = () => port2.postMessage(null);
  port1.onmessage = () => {
    const [step, ...rest] = steps;
    steps = rest;
    if (rest.length > 0) next();
    else port1.close();
    step?.();
  };
  next();
}
