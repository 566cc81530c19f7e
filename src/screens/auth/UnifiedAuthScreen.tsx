/*
 * Runs signing in and the four steps of a registration as faces of one screen. Mode, step, the
 * message of a finished registration and the route's params are reduced to a single `face`, which
 * picks the header, the form and the keys that make React mount a new form. The sign-in and
 * sign-up hooks live here, above the forms, and errors come from the session store. When a
 * registration succeeds, its message shows the success card for a moment, then travels in the
 * route's params to the 'Login' route, which shows the review notice.
 */
import type { NativeStackScreenProps } from '@react-navigation/native-stack';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { Animated, type ScrollView, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { countOrdersHere } from '@/domain/sync/outboxes';
import { currentTexts } from '@/i18n/currentTexts';
import { formatMsg } from '@/i18n/formatMsg';
import { back } from '@/platform/back';
import { DOUBLE_TAP_MS } from '@/platform/secondTap';
import type { AuthStackParamList } from '@/screens/routes';
import { configureApiBaseURL, getDefaultApiBaseUrl } from '@/server/http/baseUrl';
import { apiClient } from '@/server/http/client';
import { useQueueValue } from '@/server/offline/useQueueValue';
import { useAuthStore } from '@/server/session/authStore';
import { Colors } from '@/theme';
import { AuthHeroSection } from './AuthHeroSection';
import { AuthLegalFooter } from './AuthLegalFooter';
import { AuthEntrySequence, useEntrance } from './kit/AuthEntrySequence';
import { AuthPremiumScaffold } from './kit/AuthPremiumScaffold';
import { type AuthMode, AuthPremiumSegmentedTabs } from './kit/AuthPremiumSegmentedTabs';
import { authStyles, DEFAULT_REGISTRATION_REVIEW_MESSAGE } from './kit/authStyles';
import { AuthPremiumColors, AuthSurfaceContext } from './kit/palette';
import { SignInForm } from './signIn/SignInForm';
import { useSignIn } from './signIn/useSignIn';
import type { SignupStep } from './signUp/OnboardingStepper';
import { ReviewNotice } from './signUp/ReviewNotice';
import { SignupForm } from './signUp/SignupForm';
import { SignupSuccessCard } from './signUp/SignupSuccessCard';
import { useSignup } from './signUp/useSignup';

type Props = NativeStackScreenProps<AuthStackParamList, 'Login' | 'Signup'>;

/**
 * The keys are the possible values of `face`, so a new face needs an entry here. Signing in has
 * null because it shows no header.
 */
const headers = {
  signin: null,
  signup1: ['Restaurant name', 'Enter the name customers will recognize.'],
  signup2: ['Mobile number', 'We will verify this with a one-time code.'],
  signup3: ['Your details', 'How should we address you and reach you?'],
  signup4: ['Create password', 'Choose a strong password for your account.'],
  allSet: ['All set', 'Redirecting you to sign in…'],
  review: ['Registration received', 'Your workspace will be available after administrator approval.'],
} as const;

/**
 * How long the success card stays before the screen moves on to the sign-in.
 */
const ALL_SET_MS = 2200;

const SESSION_ENDED = 'This session has ended: the server signed this device out. Please sign in again.';

/** Signing in and the registration of a restaurant, on one screen. */
export function UnifiedAuthScreen({ navigation, route }: Props) {
  // The route's name gives only the first value. On the 'Login' route the mode can change to
  // signing up while the name stays the same.
  const [mode, setMode] = useState<AuthMode>(route.name === 'Signup' ? 'signup' : 'signin');
  // The notice belongs to signing in only. The store's flag isn't touched, so the notice comes
  // back when the user returns from the registration.
  const hasExpired = useAuthStore((store) => store.hasExpired) && mode === 'signin';
  const ordersHere = useQueueValue(countOrdersHere, 0);
  // A fresh error goes before the notice of the ended session. Once it is cleared, the notice
  // shows again.
  const error = useAuthStore((store) => store.error) ?? (hasExpired ? sessionEnded(ordersHere) : null);
  const [step, setStep] = useState<SignupStep>(1);
  // Null means that no registration has just finished. A text both shows the success card and
  // starts the timer below.
  const [reviewMessage, setReviewMessage] = useState<string | null>(null);

  useEffect(warmUpServer, []);
  // An error of the sign-in must not stay above the registration, nor the other way round.
  // biome-ignore lint/correctness/useExhaustiveDependencies: at each change of the mode.
  useEffect(() => useAuthStore.setState({ error: null }), [mode]);

  // The notice of a finished registration closes by itself and leads to the sign-in.
  useEffect(() => {
    if (reviewMessage === null) return;
    const timer = setTimeout(() => {
      // The message is cleared here because the 'Login' route may be this very screen. If it
      // stayed, dismissing the review notice would bring back the success card, and no timer would
      // run to close it.
      setReviewMessage(null);
      setMode('signin');
      // With `pop` the navigator goes back to a 'Login' already in the stack, if there is one,
      // instead of putting a second on top.
      navigation.navigate('Login', { registrationSuccess: true, reviewMessage }, { pop: true });
    }, ALL_SET_MS);
    return () => clearTimeout(timer);
  }, [reviewMessage, navigation]);

  // Both hooks are called here and not in the forms, which are mounted anew with each face. What
  // the hooks hold therefore outlasts a change of step.
  const signIn = useSignIn();
  const signup = useSignup({
    step,
    onStep: setStep,
    // A message of nothing but spaces counts as none and gives way to the default text.
    onRegistered: (message) => setReviewMessage(message.trim() || DEFAULT_REGISTRATION_REVIEW_MESSAGE),
  });

  const changeMode = (next: AuthMode) => {
    // A tap on the tab that is already open must not send the user back to step 1.
    if (next === mode) return;
    // On the 'Signup' route the whole route is replaced, so that its name doesn't contradict the
    // mode and Back doesn't lead to the registration again.
    if (next === 'signin' && route.name === 'Signup') return navigation.replace('Login');
    setMode(next);
    setStep(1);
  };

  const isUnderReview = route.name === 'Login' && route.params?.registrationSuccess === true;
  // The order matters: the review notice goes before the success card, and both go before the
  // mode. Signing up at step 3 gives 'signup3', whose header is 'Your details'.
  const face = isUnderReview
    ? 'review'
    : reviewMessage !== null
      ? 'allSet'
      : mode === 'signin'
        ? 'signin'
        : (`signup${step}` as const);
  const header = headers[face];

  // In a low window the tapped button lies far below the error text: scroll up to it.
  const page = useRef<ScrollView>(null);
  // Runs when the text changes, and does nothing when it is cleared.
  useEffect(() => {
    if (error) page.current?.scrollTo({ y: 0 });
  }, [error]);

  // From step 3 this leads to step 2; from step 1 it leaves the registration for the sign-in.
  const goBack = () => (step > 1 ? setStep((step - 1) as SignupStep) : changeMode('signin'));
  // The Back key goes one step back. By default it would close the app, and what has been typed would be lost.
  useEffect(() =>
    back.onBack(() => {
      // False leaves the key to its usual effect. The focus is checked because a screen lower in
      // the stack stays mounted and would otherwise catch keys meant for the one above. The effect
      // has no dependency list, so after each render the handler knows the current face and step.
      if (!face.startsWith('signup') || !navigation.isFocused()) return false;
      // While a request runs, the key is swallowed: true is returned, but the step stays.
      if (!useAuthStore.getState().loading) goBack();
      return true;
    }),
  );

  return (
    <AuthPremiumScaffold ref={page} footer={<AuthLegalFooter navigation={navigation} />}>
      <AuthEntrySequence key={face}>
        <AuthHeroSection />
      </AuthEntrySequence>
      <AuthEntrySequence delayMs={80}>
        <AuthSurfaceContext value={AuthPremiumColors}>
          <View style={[authStyles.authSheet, face === 'signin' && authStyles.authSheetSignIn]}>
            {header && (
              <View style={authStyles.sheetHeader}>
                <Text accessibilityRole="header" style={authStyles.sheetTitle}>
                  {header[0]}
                </Text>
                <Text style={authStyles.sheetSub}>{header[1]}</Text>
              </View>
            )}
            {(face === 'signin' || face === 'signup1') && (
              <AuthPremiumSegmentedTabs value={mode} onChange={changeMode} style={authStyles.segmentedWrap} />
            )}
            {error && face !== 'review' ? <ErrorBox text={error} /> : null}
            <Face key={face}>
              {face === 'review' ? (
                <ReviewNotice
                  message={route.params?.reviewMessage}
                  onDismiss={() =>
                    navigation.setParams({ registrationSuccess: false, reviewMessage: undefined })
                  }
                />
              ) : face === 'allSet' ? (
                <SignupSuccessCard restaurantName={signup.fields.restaurantName} />
              ) : face === 'signin' ? (
                <SignInForm signIn={signIn} onCreateAccount={() => changeMode('signup')} />
              ) : (
                <SignupForm
                  step={step}
                  signup={signup}
                  onBack={goBack}
                  onSignIn={() => changeMode('signin')}
                />
              )}
            </Face>
          </View>
        </AuthSurfaceContext>
      </AuthEntrySequence>
    </AuthPremiumScaffold>
  );
}

/** Whoever signs out by himself is asked first when orders wait here. This time nobody was. */
const sessionEnded = (count: number): string =>
  count > 0 ? `${SESSION_ENDED} ${formatMsg(currentTexts().signOutOrdersLeft, { count })}` : SESSION_ENDED;

/** Wakes a sleeping server while the user types the password. */
function warmUpServer() {
  // The base address is set before the request, which names only a path.
  configureApiBaseURL(getDefaultApiBaseUrl());
  apiClient.get('/healthz', { timeout: 8000, __skipOfflineQueue: true, __goesAtOnce: true }).catch(() => {
    // If the server can't be reached, the sign-in will say so.
  });
}

/**
 * The alert role and the assertive live region let a screen reader speak the text at once, without
 * the user having to find it.
 */
function ErrorBox({ text }: { text: string }) {
  return (
    <View accessibilityRole="alert" accessibilityLiveRegion="assertive" style={authStyles.errorBox}>
      <Icon name="alert-circle" size={20} color={Colors.error} />
      <Text style={authStyles.errorText}>{text}</Text>
    </View>
  );
}

/** Fades in, and takes no touch at first: the second tap of a double tap was meant for what stood here before. */
function Face({ children }: { children: ReactNode }) {
  // Starts as false at each mount. The caller passes the face as the key, so each new face waits
  // again.
  const [isTouchable, setTouchable] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setTouchable(true), DOUBLE_TAP_MS);
    // If the face changes before the time is over, the old timer goes with it.
    return () => clearTimeout(timer);
  }, []);
  const entrance = useEntrance(0, 220, 0);
  return (
    <Animated.View style={[entrance, { pointerEvents: isTouchable ? 'auto' : 'none' }]}>
      {children}
    </Animated.View>
  );
}
