/*
 * Puts the dashboard's title and buttons into the navigation header, which lies outside the
 * screen's own tree. The screen passes in its values and callbacks, and an effect hands them on
 * whenever one of them changes.
 */
import { useNavigation } from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { View } from 'react-native';
import { HeaderButton } from '@/components/HeaderButton';
import { useTranslation } from '@/i18n';
import type { AcceptAll } from './useAcceptAll';

interface Header {
  newCount: number;
  isSelecting: boolean;
  onSettings: () => void;
  onSelecting: () => void;
  /** Undefined if no order waits, or if the list has this button already. */
  acceptAll: AcceptAll | undefined;
}

export function useDashboardHeader(header: Header): void {
  const { newCount, isSelecting, onSettings, onSelecting, acceptAll } = header;
  const { t } = useTranslation();
  const navigation = useNavigation();
  // A layout effect runs before the screen is painted, so the old title doesn't flash up. The
  // callbacks must be among the dependencies: `onSelecting` switches from the `isSelecting` it was
  // made with, and an old one would set the wrong state.
  useLayoutEffect(() => {
    navigation.setOptions({
      title: newCount > 0 ? `Online Orders (${newCount})` : 'Online Orders',
      headerRight: () => (
        <View style={{ flexDirection: 'row' }}>
          {acceptAll && (
            <HeaderButton label={acceptAll.label} loading={acceptAll.isBusy} onPress={acceptAll.onPress} />
          )}
          <HeaderButton label={t.onlineOrdersQrSettingsTitle} icon="settings-outline" onPress={onSettings} />
          <HeaderButton
            label={t.onlineSelectOrders}
            icon={isSelecting ? 'checkbox' : 'checkbox-outline'}
            onPress={onSelecting}
          />
        </View>
      ),
    });
  }, [navigation, t, newCount, isSelecting, onSettings, onSelecting, acceptAll]);
}
