import {
  canPlayVoiceAnnouncement,
  isNotificationFeedbackMuted,
  useNotificationPreferencesStore,
} from '@/domain/notifications/notificationPreferencesStore';
import { usePrinterPrefsStore } from '@/domain/printers/printerPrefsStore';
import { useAuthStore } from '@/server/session/authStore';
import type { AuthUser } from '@/server/session/user';
import { isKitchenVoiceOn } from './newTickets';
import { endVoiceWithCook, setKitchenVoice } from './settings';

const COOK = { _id: 'c1', role: 'crew', staffRole: 'COOK' };
const CASHIER = { _id: 'c2', role: 'crew', staffRole: 'CASHIER' };

const preferences = () => useNotificationPreferencesStore.getState();
const signIn = (user: AuthUser) => useAuthStore.setState({ user, isAuthenticated: true });
const signOut = () => useAuthStore.setState({ user: null, isAuthenticated: false });

beforeAll(endVoiceWithCook);

test('a cook who turns her voice off takes no voice from the next cashier', () => {
  for (const leave of [signOut, () => signIn(CASHIER)]) {
    signIn(COOK);
    setKitchenVoice(false, 'en');
    expect(canPlayVoiceAnnouncement()).toBe(false);
    leave();
    expect(canPlayVoiceAnnouncement()).toBe(true);
  }
});

test('a cook can turn her voice on where somebody has silenced the tablet, which is silent again after her', () => {
  signIn(CASHIER);
  preferences().setVoiceLanguage('off');
  preferences().setMode('silent');
  preferences().muteUntilManual();
  signOut();
  signIn(COOK);
  for (const isOn of [true, false, true]) {
    setKitchenVoice(isOn, 'en');
    const isHeard = !isNotificationFeedbackMuted() && canPlayVoiceAnnouncement();
    expect([isHeard, isKitchenVoiceOn(usePrinterPrefsStore.getState(), preferences())]).toEqual([isOn, isOn]);
  }
  expect(preferences().voiceLanguage).toBe('en');
  signOut();
  expect(preferences()).toMatchObject({ voiceLanguage: 'off', mode: 'silent', qrVoiceMuted: true });
});
