import { useEffect, useRef, useState } from 'react';
import { Keyboard } from 'react-native';
import { loadRememberedPhoneDigits, saveRememberedPhoneDigits } from '@/domain/phoneVerification';
import { ids } from '@/platform/ids';
import { useAuthStore } from '@/server/session/authStore';
import { normalizeIndianMobileDigits } from '@/utils/phoneNumbers';
import type { SignupStep } from './OnboardingStepper';
import { findMistake, findMistakes, type SignupErrors, type SignupFields } from './signupRules';

interface Options {
  /** The step on the screen. The caller keeps it and changes it in `onStep`. */
  step: SignupStep;
  onStep: (step: SignupStep) => void;
  /** The server has taken the registration; `message` is the text of its answer. */
  onRegistered: (message: string) => void;
}

/** What has been typed in all steps of a registration. */
export function useSignup({ step, onStep, onRegistered }: Options) {
  const [fields, setFields] = useState<SignupFields>({
    restaurantName: '',
    mobile: '',
    ownerName: '',
    email: '',
    password: '',
  });
  const [errors, setErrors] = useState<SignupErrors>({});

  /** The last request. If only its answer was lost, the same content must go with the same key, to count once. */
  const sent = useRef<{ content: string; key: string }>(null);

  useEffect(() => {
    void loadRememberedPhoneDigits().then((mobile) => {
      if (mobile.length === 10) setFields((known) => ({ ...known, mobile: known.mobile || mobile }));
    });
  }, []);

  const change = (name: keyof SignupFields) => (text: string) => {
    setFields((known) => ({ ...known, [name]: text }));
    setErrors((known) => ({ ...known, [name]: undefined }));
  };

  const onContinue = () => {
    if (useAuthStore.getState().loading) return;
    const mistake = findMistake(step, fields);
    if (mistake) return setErrors((known) => ({ ...known, ...mistake }));
    if (step < 4) onStep((step + 1) as SignupStep);
    else void onSignupSubmit();
  };

  const onSignupSubmit = async () => {
    const found = findMistakes(fields);
    setErrors(found?.errors ?? {});
    if (found) return onStep(found.step);
    Keyboard.dismiss();
    const { restaurantName, mobile, ownerName, email, password } = fields;
    const account = {
      name: ownerName.trim(),
      email: email.trim(),
      password,
      restaurantName: restaurantName.trim(),
      phone: normalizeIndianMobileDigits(mobile),
    };
    const content = JSON.stringify(account);
    if (sent.current?.content !== content) sent.current = { content, key: ids.uuid() };
    const result = await useAuthStore.getState().register(account, sent.current.key);
    if (result.ok) {
      void saveRememberedPhoneDigits(mobile);
      return onRegistered(result.message ?? '');
    }
    setErrors({ password: useAuthStore.getState().error || 'Registration failed. Please try again.' });
  };

  return { fields, errors, change, onContinue };
}
