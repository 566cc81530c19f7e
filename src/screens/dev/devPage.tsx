import type { ComponentType } from 'react';

/** Pages for developers exist in the browser build only, so that none of them gets into the Android app. */
export const DevPage: ComponentType | null = null;
