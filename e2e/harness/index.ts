export type { App } from './app';
export { addDish, addToTable, inSheet, reviewOrder, sendToKitchen, takeTable } from './cashier';
export { eventually, journey, type Stage } from './journey';
export type { Sandbox } from './sandbox';
export { tracesOfSession } from './traces';
