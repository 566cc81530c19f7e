/*
 * Binds the names below to the build kept under 'web'.
 */
import { keptBuild, lastBuild } from './keptBuild';

export { markUsed } from './keptBuild';

export const webBuild = (onBuild?: () => void): Promise<string> => keptBuild('web', { onBuild });

/**
 * Settles for the build that is already there; `webBuild` runs, without a callback, if `lastBuild`
 * gives null or undefined.
 */
export const lastWebBuild = async (): Promise<string> => lastBuild('web') ?? webBuild();
