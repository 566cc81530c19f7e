/*
 * Warns that the printer permission is missing and offers the one button that can help. The status
 * decides between asking for access and opening the settings; both are done by the caller. The
 * banner does not check whether a warning is due, so it must be drawn only for a refused
 * permission.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import type { PrinterPermissionStatus } from '@/domain/printers/permission';
import { Colors, FontWeight, Frame, IconSize, Space, Type } from '@/theme';

interface Props {
  status: PrinterPermissionStatus;
  onGrantAccess: () => void;
  onOpenSettings: () => void;
}

export function PrinterPermissionBanner({ status, onGrantAccess, onOpenSettings }: Props) {
  // Anything but "blocked" gets "Grant Access", so a status such as "denied" leads to the request
  // and not to the settings.
  const isBlocked = status === 'blocked';
  return (
    <View style={styles.banner}>
      <Icon name="warning" size={IconSize.sm} color={Colors.badge.warning.text} />
      <Text style={styles.title}>{isBlocked ? 'Printer permission blocked' : 'Printer access required'}</Text>
      <Button
        size="sm"
        label={isBlocked ? 'Open Settings' : 'Grant Access'}
        onPress={isBlocked ? onOpenSettings : onGrantAccess}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  banner: {
    ...Frame.md,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: Space[2],
    padding: Space[2.5],
    backgroundColor: Colors.badge.warning.bg,
    borderColor: Colors.warning,
  },
  title: {
    ...Type.label,
    flexGrow: 1,
    flexShrink: 1,
    fontWeight: FontWeight.bold,
    color: Colors.badge.warning.text,
  },
});
