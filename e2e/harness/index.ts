export type { App } from './app';
export { eventually, journey } from './journey';
export type { Sandbox } from './sandbox';
