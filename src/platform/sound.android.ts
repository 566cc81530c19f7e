import chime from '@assets/sounds/new_order.wav';
import { createAudioPlayer, setAudioModeAsync } from 'expo-audio';
import type { Sound } from './types';

const CHIME_VOLUME = 0.82;

let modeIsSet: Promise<void> | null = null;

async function play() {
  // Music on the device gets quieter for the chime, and a silenced phone still rings for an order.
  modeIsSet ??= setAudioModeAsync({
    interruptionMode: 'duckOthers',
    playsInSilentMode: true,
    shouldPlayInBackground: false,
    allowsBackgroundRecording: false,
  });
  await modeIsSet;
  const player = createAudioPlayer(chime);
  player.volume = CHIME_VOLUME;
  player.addListener('playbackStatusUpdate', ({ didJustFinish }) => {
    if (!didJustFinish) return;
    player.remove();
    player.release();
  });
  player.play();
}

export const sound: Sound = {
  playChime() {
    play().catch(() => {
      // A chime that can't be played is no failure. The mode is set anew next time.
      modeIsSet = null;
    });
  },
};
