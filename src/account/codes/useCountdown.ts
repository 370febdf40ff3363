import { useEffect, useState } from "react";

/** Counts whole seconds down to 0. Goes by the clock, since phones stop timers in the background. */
export function useCountdown(seconds: number) {
  const [endsAt, setEndsAt] = useState(() => Date.now() + seconds * 1000);
  const [now, setNow] = useState(Date.now);
  // Limited, in case the device's clock is set back.
  const secondsLeft = Math.min(seconds, Math.max(0, Math.ceil((endsAt - now) / 1000)));
  const isRunning = secondsLeft > 0;
  useEffect(() => {
    if (!isRunning) return;
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, [isRunning]);
  const restart = () => {
    setNow(Date.now());
    setEndsAt(Date.now() + seconds * 1000);
  };
  return { secondsLeft, restart };
}
