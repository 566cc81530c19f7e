import { appearance } from '@/platform/appearance';

let scheme: 'light' | 'dark' = 'light';

/** Remembers what the device is set to; the app itself shows its light scheme only. */
export function captureAuthSystemColorScheme(): void {
  scheme = appearance.systemScheme();
}

/** The device's scheme from before the app forced its own: the sign-in screens follow it. */
export function getAuthSystemColorScheme(): 'light' | 'dark' {
  return scheme;
}
