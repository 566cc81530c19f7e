export type { App } from './app';
export { addDish, inSheet, reviewOrder } from './cashier';
export { eventually, journey, type Stage } from './journey';
export type { Sandbox } from './sandbox';
