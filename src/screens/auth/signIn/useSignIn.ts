import { useState } from 'react';
import { Keyboard } from 'react-native';
import { INVALID_EMAIL, readSignInName } from '@/screens/auth/emailRule';
import { useAuthStore } from '@/server/session/authStore';

interface Fields {
  email: string;
  password: string;
}

/** What has been typed to sign in, and what is wrong with it. */
export function useSignIn() {
  const [fields, setFields] = useState<Fields>({ email: '', password: '' });
  const [errors, setErrors] = useState<Partial<Fields>>({});

  const change = (name: keyof Fields) => (text: string) => {
    setFields((known) => ({ ...known, [name]: text }));
    setErrors((known) => ({ ...known, [name]: undefined }));
  };

  const onLoginSubmit = () => {
    const { loading, login } = useAuthStore.getState();
    if (loading) return;
    const wrong = findMistake(fields);
    setErrors(wrong ?? {});
    if (wrong) return;
    // An error from the server shows above the fields, where the open keyboard leaves no room.
    Keyboard.dismiss();
    void login(readSignInName(fields.email), fields.password);
  };

  return { ...fields, errors, change, onLoginSubmit };
}

/** Returns the first mistake only. The password isn't trimmed, because it may begin or end with blanks. */
function findMistake({ email, password }: Fields): Partial<Fields> | null {
  if (!email.trim()) return { email: 'Please enter your email address.' };
  if (!readSignInName(email)) return { email: INVALID_EMAIL };
  return password ? null : { password: 'Please enter your password.' };
}
