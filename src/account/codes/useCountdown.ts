import { useEffect, useState } from "react";

/** Whole seconds that count down to 0, and the way to start them again. They go by the clock: a phone stops timers. */
export function useCountdown(seconds: number) {
  const [endsAt, setEndsAt] = useState(() => Date.now() + seconds * 1000);
  const [now, setNow] = useState(Date.now);
  // A clock that is set back must not make anybody wait longer.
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
