import { LinearGradient } from 'expo-linear-gradient';
import { createContext, type ReactNode, type Ref, useContext, useState } from 'react';
import {
  KeyboardAvoidingView,
  ScrollView,
  StatusBar,
  StyleSheet,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AuthBackgroundGlow } from './AuthBackgroundGlow';
import { useAuthPremiumTheme } from './palette';
import { softLight } from './softLight';

/** Below this height a form has no room beneath the large greeting. */
const ROOMY_HEIGHT = 640;

const IsCrampedContext = createContext(false);

/** True on a small phone or above an open keyboard. Whatever isn't needed for typing is drawn smaller then. */
export const useIsCramped = () => useContext(IsCrampedContext);

interface Props {
  /** At the bottom of the page, or below the content if that is longer. */
  footer?: ReactNode;
  ref?: Ref<ScrollView>;
  children: ReactNode;
}

/** The page of every signed-out screen. It scrolls as soon as its content is higher than the room that is left. */
export function AuthPremiumScaffold({ footer, ref, children }: Props) {
  const palette = useAuthPremiumTheme();
  const insets = useSafeAreaInsets();
  const window = useWindowDimensions();
  // Measured from the page, because the window keeps its height when the keyboard opens.
  const [height, setHeight] = useState(window.height);
  const isCramped = height < ROOMY_HEIGHT;

  return (
    <View style={[styles.page, { backgroundColor: palette.pageGradientBottom }]}>
      <StatusBar barStyle={palette.isDark ? 'light-content' : 'dark-content'} />
      <Background />
      <KeyboardAvoidingView
        behavior="padding"
        style={[
          styles.page,
          { paddingTop: insets.top, paddingLeft: insets.left, paddingRight: insets.right },
        ]}
      >
        <View style={styles.page} onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}>
          <IsCrampedContext value={isCramped}>
            <ScrollView
              ref={ref}
              showsVerticalScrollIndicator={false}
              keyboardShouldPersistTaps="handled"
              contentContainerStyle={[styles.content, { paddingBottom: Math.max(insets.bottom, 12) }]}
            >
              <View style={styles.column}>{children}</View>
              {footer}
            </ScrollView>
          </IsCrampedContext>
        </View>
      </KeyboardAvoidingView>
    </View>
  );
}

function Background() {
  const { isDark, pageGradientTop, pageGradientMid, pageGradientBottom } = useAuthPremiumTheme();
  return (
    <View style={styles.background}>
      <LinearGradient
        colors={[pageGradientTop, pageGradientMid, pageGradientBottom]}
        locations={[0, 0.5, 1]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 1 }}
        style={StyleSheet.absoluteFill}
      />
      {!isDark && (
        <>
          <View style={[styles.topLight, softLight('219, 234, 254', 0.9, 'top left')]} />
          <View style={[styles.bottomLight, softLight('191, 219, 254', 0.55, 'bottom right')]} />
        </>
      )}
      <AuthBackgroundGlow />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  background: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  topLight: { position: 'absolute', top: 0, left: 0, width: '70%', height: '45%' },
  bottomLight: { position: 'absolute', bottom: 0, right: 0, width: '65%', height: '40%' },
  content: { flexGrow: 1, alignItems: 'center', gap: 8, paddingTop: 16 },
  column: {
    flexGrow: 1,
    justifyContent: 'center',
    width: '100%',
    maxWidth: 440 + 2 * 24,
    paddingHorizontal: 24,
  },
});
