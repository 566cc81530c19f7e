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
  /** `force`: at once, also for an update that was put off. */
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
 * Keeps the app up to date, except where a store does. It stands around everything else, so that its dialog can still be
 * shown when the screens fail: that may be what the update mends.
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

/** Asks at the start, by the clock, and whenever somebody comes back after a while. */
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

/** In the place of all screens. */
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

/** Long release notes scroll. */
const Centred = ({ children }: { children: ReactNode }) => (
  <ScrollView contentContainerStyle={styles.centred}>{children}</ScrollView>
);

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: Colors.backgroundAlt },
  backdrop: { flex: 1, backgroundColor: Colors.overlay },
  centred: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: Space[5] },
});
