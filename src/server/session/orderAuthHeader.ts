type HeaderGetter = () => string | null;

let getter: HeaderGetter = () => null;

export function setOrderAuthHeaderGetter(next: HeaderGetter | null | undefined): void {
  getter = typeof next === 'function' ? next : () => null;
}

/** The "Authorization" header for requests made outside the HTTP client; null when there is none. */
export function getOrderAuthHeader(): string | null {
  try {
    return getter();
  } catch {
    return null;
  }
}
