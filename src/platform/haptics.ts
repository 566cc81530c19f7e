/*
 * Turns the app's own names for haptic feedback into expo-haptics calls, and sends patterns to
 * React Native's Vibration.
 */
import * as Device from 'expo-haptics';
import { Vibration } from 'react-native';
import type { Haptics } from './types';

const IMPACT = {
  light: Device.ImpactFeedbackStyle.Light,
  medium: Device.ImpactFeedbackStyle.Medium,
  heavy: Device.ImpactFeedbackStyle.Heavy,
};

const NOTIFICATION = {
  success: Device.NotificationFeedbackType.Success,
  warning: Device.NotificationFeedbackType.Warning,
  error: Device.NotificationFeedbackType.Error,
};

/** A device that can't vibrate is no failure. */
const ignore = () => {};

export const haptics: Haptics = {
  // Callers don't wait for the feedback, and a rejection is swallowed here so that it doesn't
  // surface as unhandled.
  impact: (strength) => void Device.impactAsync(IMPACT[strength]).catch(ignore),
  notify: (kind) => void Device.notificationAsync(NOTIFICATION[kind]).catch(ignore),
  selection: () => void Device.selectionAsync().catch(ignore),
  // Passes a copy, so the caller's pattern isn't handed to the library.
  vibrate: (patternMs) => Vibration.vibrate([...patternMs]),
};
