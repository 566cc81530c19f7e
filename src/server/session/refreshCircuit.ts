/** Stops asking a server that fails: after five failures in a row it is left alone for 15 s, then asked once. */

const OPENS_AT_FAILURES = 5;
const OPEN_FOR_MS = 15_000;

let failures = 0;
let openedAt = 0;
let open = false;

/** Refreshes run one at a time, so once the time is over this lets a single trial through. */
export function canAttemptRefresh(): boolean {
  const openForMs = Date.now() - openedAt;
  // Below 0 the device's clock was set back. Waiting for the old time to come again could take days.
  return !open || openForMs < 0 || openForMs >= OPEN_FOR_MS;
}

export function recordRefreshSuccess(): void {
  resetRefreshCircuit();
}

/** A refusal that ends the session says nothing against the server. */
export function recordRefreshFailure(sessionDead = false): void {
  if (sessionDead) {
    resetRefreshCircuit();
    return;
  }
  failures += 1;
  if (open || failures >= OPENS_AT_FAILURES) {
    open = true;
    openedAt = Date.now();
  }
}

export function resetRefreshCircuit(): void {
  failures = 0;
  openedAt = 0;
  open = false;
}
