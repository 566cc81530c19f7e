/*
 * Notes that the chime was asked for and plays nothing.
 */
import { sandbox } from '../sandbox';
import type { Sound } from '../types';

export const sound: Sound = { playChime: () => sandbox.record('sound.playChime') };
