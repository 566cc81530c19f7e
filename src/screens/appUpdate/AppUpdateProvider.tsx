import { createContext, type ReactNode, useContext, useEffect } from 'react';
import { ScrollView, StatusBar, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { ModalLayer } from '@/components/ModalLayer';
import {
  checkForUpdate,
  continueAllowedInstall,
  installUpdate,
  putOffUpdate,
  removeInstalledPackage,
  type UpdateCheckResult,
  useAppUpdateStore,
} from '@/domain/appUpdate/appUpdateStore';
import { ROUTINE_CHECK_INTERVAL_MS } from '@/domain/appUpdate/checkTimes';
import { getLocalVersionCode, getLocalVersionName } from '@/domain/appUpdate/decision';
import { isPlayStoreDistribution } from '@/domain/support/contacts';
import { appState } from '@/platform/appState';
import { Brand, Colors, Space } from '@/theme';
import { UpdateDialogBody } from './UpdateDialogBody';

interface AppUpdate {
  checking: boolean;
  /** `force` asks the server at once, and shows the update even if the user has put it off. */
  checkForUpdates(force?: boolean, options?: { autoDownload?: boolean }): Promise<UpdateCheckResult>;
  localVersionName: string;
  localVersionCode: number;
}

const AppUpdateContext = createContext<AppUpdate | null>(null);

export function useAppUpdate(): AppUpdate {
  const value = useContext(AppUpdateContext);
  if (!value) throw new Error('useAppUpdate must be used within AppUpdateProvider');
  return value;
}

const checkForUpdates: AppUpdate['checkForUpdates'] = (force = false, options) =>
  checkForUpdate(force ? 'forced' : 'routine', options);

/**
 * Offers updates, except in an app from a store, which updates it itself. It stands outside the error boundary: if
 * the screens fail, an update may be what repairs them.
 */
export function AppUpdateProvider({ children }: { children: ReactNode }) {
  const checking = useAppUpdateStore((store) => store.checking);
  return (
    <AppUpdateContext
      value={{
        checking,
        checkForUpdates,
        localVersionName: getLocalVersionName(),
        localVersionCode: getLocalVersionCode(),
      }}
    >
      {isPlayStoreDistribution() ? children : <WithUpdates>{children}</WithUpdates>}
    </AppUpdateContext>
  );
}

function WithUpdates({ children }: { children: ReactNode }) {
  useEffect(followUpdates, []);
  const kind = useAppUpdateStore(({ decision }) => decision.kind);
  const isVisible = useAppUpdateStore((store) => store.isVisible);
  const isForceInEffect = useAppUpdateStore((store) => store.isForceInEffect);
  if (kind === 'force' && isForceInEffect) return <ForcedUpdate />;
  return (
    <>
      {children}
      {kind === 'optional' && isVisible && <OptionalUpdate />}
    </>
  );
}

/** Asks at the start, at regular times, and when somebody comes back to the app after a while. */
function followUpdates(): () => void {
  void removeInstalledPackage();
  void checkForUpdate('forced').then(continueAllowedInstall);
  const timer = setInterval(() => void checkForUpdate('routine'), ROUTINE_CHECK_INTERVAL_MS);
  const stop = appState.subscribe((state) => {
    if (state !== 'active') return;
    void continueAllowedInstall();
    void checkForUpdate('resume');
  });
  return () => {
    clearInterval(timer);
    stop();
  };
}

/** Shown in place of all screens. */
function ForcedUpdate() {
  const { top, bottom } = useSafeAreaInsets();
  return (
    <View style={[styles.page, { paddingTop: top, paddingBottom: bottom }]}>
      <StatusBar barStyle="light-content" backgroundColor={Brand.primaryDark} />
      <Centred>
        <UpdateDialogBody onUpdate={installUpdate} />
      </Centred>
    </View>
  );
}

function OptionalUpdate() {
  return (
    <ModalLayer fades accessibilityLabel="Update Available" onRequestClose={putOffUpdate}>
      <View style={styles.backdrop}>
        <Centred>
          <UpdateDialogBody onUpdate={installUpdate} onLater={putOffUpdate} />
        </Centred>
      </View>
    </ModalLayer>
  );
}

/** A ScrollView, because release notes can be long. */
const Centred = ({ children }: { children: ReactNode }) => (
  <ScrollView contentContainerStyle={styles.centred}>{children}</ScrollView>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.backgroundAlt },
  backdrop: { flex: 1, backgroundColor: Colors.overlay },
  centred: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: Space[5] },
});
