import { useEffect, useRef, useState } from 'react';
import { Animated, Easing } from 'react-native';
import { glide } from '../animation';

/** Durations in milliseconds, offsets in points. */
export const MotionPresets = {
  float: { duration: 2200, easing: Easing.inOut(Easing.sin), offsetY: 6 },
  steam: { duration: 1800, easing: Easing.out(Easing.quad), offsetY: -14, opacityRange: [0.35, 0.75] },
  fadeUp: { duration: 420, easing: Easing.out(Easing.cubic), offsetY: 16 },
  pulse: { duration: 900, easing: Easing.inOut(Easing.ease), scaleRange: [0.96, 1] },
  shake: { duration: 380, offsetX: 6 },
  successPop: { duration: 520, easing: Easing.out(Easing.back(1.4)), scaleRange: [0.85, 1] },
  /** Scale of a pressed primary button. */
  pressScale: 0.97,
} as const;

/** The frame rate that the animations are made for. */
export const ILLUSTRATION_FPS_TARGET = 60;

/** Starts when first enabled and runs until the view is gone. */
function useEndlessMotion(enabled: boolean, build: () => Animated.CompositeAnimation): void {
  const running = useRef<Animated.CompositeAnimation | null>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: a running loop keeps the values it was started with
  useEffect(() => {
    if (!enabled || running.current) return;
    running.current = build();
    running.current.start();
  }, [enabled]);
  useEffect(
    () => () => {
      running.current?.stop();
      running.current = null;
    },
    [],
  );
}

export function useFloatMotion(enabled = true, delayMs = 0) {
  const [translateY] = useState(() => new Animated.Value(0));
  useEndlessMotion(enabled, () => {
    const { duration, easing, offsetY } = MotionPresets.float;
    const loop = Animated.loop(
      Animated.sequence([
        glide(translateY, -offsetY, duration / 2, easing),
        glide(translateY, 0, duration / 2, easing),
      ]),
    );
    return delayMs > 0 ? Animated.sequence([Animated.delay(delayMs), loop]) : loop;
  });
  return { transform: [{ translateY }] };
}

export function usePulseMotion(enabled = true) {
  const [scale] = useState(() => new Animated.Value(1));
  useEndlessMotion(enabled, () => {
    const { duration, scaleRange } = MotionPresets.pulse;
    return Animated.loop(
      Animated.sequence([
        glide(scale, scaleRange[0], duration / 2),
        glide(scale, scaleRange[1], duration / 2),
      ]),
    );
  });
  return { transform: [{ scale }] };
}

/** Moves once from `from` to `rest`, if `enabled` is true at the first draw. */
function useEntryMotion(
  enabled: boolean,
  from: number,
  rest: number,
  { duration, easing }: { duration: number; easing: (t: number) => number },
): Animated.Value {
  const [value] = useState(() => new Animated.Value(enabled ? from : rest));
  useEffect(() => {
    if (!enabled) return;
    const entry = glide(value, rest, duration, easing);
    entry.start();
    return () => entry.stop();
  }, [enabled, value, rest, duration, easing]);
  return value;
}

/** Slides up into place without fading, so that nothing flickers while a list loads. */
export function useFadeUpEntry(enabled = true) {
  const translateY = useEntryMotion(enabled, MotionPresets.fadeUp.offsetY, 0, MotionPresets.fadeUp);
  return { transform: [{ translateY }] };
}

export function useSuccessPop(enabled = true) {
  const [from, rest] = MotionPresets.successPop.scaleRange;
  const scale = useEntryMotion(enabled, from, rest, MotionPresets.successPop);
  return { transform: [{ scale }] };
}

/** Shakes each time `trigger` changes to true or to another number above 0. */
export function useShakeMotion(trigger: boolean | number) {
  const [translateX] = useState(() => new Animated.Value(0));
  useEffect(() => {
    if (!trigger) return;
    const { offsetX } = MotionPresets.shake;
    const shake = Animated.sequence([
      glide(translateX, offsetX, 60),
      glide(translateX, -offsetX, 60),
      glide(translateX, 0.6 * offsetX, 60),
      glide(translateX, 0, 60, Easing.out(Easing.quad)),
    ]);
    shake.start();
    return () => shake.stop();
  }, [trigger, translateX]);
  return { transform: [{ translateX }] };
}
