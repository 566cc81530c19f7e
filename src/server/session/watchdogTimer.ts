const PERIOD_MS = 30_000;

let timer: ReturnType<typeof setInterval> | undefined;

/** A timer that runs already goes on unchanged. */
export function startWatchdogTimer(tick: () => void): void {
  timer ??= setInterval(tick, PERIOD_MS);
}

export function stopWatchdogTimer(): void {
  clearInterval(timer);
  timer = undefined;
}
