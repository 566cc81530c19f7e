import { keptBuild, lastBuild } from './keptBuild';

export { markUsed } from './keptBuild';

/** Gives the folder of the browser app built from the present sources; builds only when they have changed. */
export const webBuild = (onBuild?: () => void): Promise<string> => keptBuild('web', { onBuild });

/** The newest build, whatever has changed since. */
export const lastWebBuild = async (): Promise<string> => lastBuild('web') ?? webBuild();
