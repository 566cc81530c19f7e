export type { App } from './app';
export { eventually, journey, type Stage } from './journey';
export type { Sandbox } from './sandbox';
