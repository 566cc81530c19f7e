/*
 * Shows a floating button that opens a layer with the actions its caller passes in. One `open`
 * flag decides the button's icon and whether the layer exists. The layer draws a second button in
 * the same place, since it covers the first. The backdrop, the close button, a close request from
 * the system and the choice of an action all clear the flag.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { FloatingButton } from '@/components/FloatingButton';
import type { IconName } from '@/components/Icon';
import { ModalLayer } from '@/components/ModalLayer';
import { OptionRow } from '@/components/OptionRow';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Colors, Layout, Space } from '@/theme';

interface Props {
  actions: readonly { key: string; label: string; icon: IconName; onPress: () => void }[];
}

const LABEL = 'CRM quick actions';
/**
 * Height of the tab bar without the safe area. The layer adds the inset itself: with an inset of
 * 34, its content ends 94 above the bottom edge. If the bar's height changes, this has to change
 * too, or the two buttons no longer line up.
 */
const TAB_BAR = 60;
/**
 * Height kept free for the close button in the padding below the actions, so that the last row
 * doesn't lie under it.
 */
const BUTTON = 56;

/** A round button above the tab bar that opens a list of the most frequent actions. */
export function CrmFab({ actions }: Props) {
  const { bottom } = useSafeAreaInsets();
  const [open, setOpen] = useState(false);
  const toggle = () => {
    // The haptic is not awaited, so the layer opens or closes without waiting for it.
    void triggerHaptic('medium');
    setOpen(!open);
  };
  // The backdrop comes before the actions, so they are drawn over it and get their presses first.
  // It claims a touch at the start, which is what lets it receive the release and close.
  return (
    <>
      <FloatingButton round aboveTabBar icon={open ? 'close' : 'add'} label={LABEL} onPress={toggle} />
      {open && (
        <ModalLayer fades accessibilityLabel={LABEL} onRequestClose={() => setOpen(false)}>
          <View
            style={styles.backdrop}
            importantForAccessibility="no"
            accessibilityLabel="Dismiss"
            onStartShouldSetResponder={() => true}
            onResponderRelease={() => setOpen(false)}
          />
          {/* Ends at the top of the tab bar, so that "close" lies exactly over the button that opened this. */}
          <View style={[styles.aboveTabs, { bottom: TAB_BAR + bottom }]}>
            <View style={styles.actions}>
              {actions.map(({ key, label, icon, onPress }) => (
                <OptionRow
                  key={key}
                  label={label}
                  icon={icon}
                  onPress={() => {
                    void triggerHaptic('light');
                    // Closes first, because the action may navigate or change the tab, and the
                    // layer must not stay on top of what it shows.
                    setOpen(false);
                    onPress();
                  }}
                />
              ))}
            </View>
            <FloatingButton round aboveTabBar icon="close" label={LABEL} onPress={toggle} />
          </View>
        </ModalLayer>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: Colors.overlay },
  // `box-none`: a press beside the actions goes through to the backdrop and closes them.
  aboveTabs: { position: 'absolute', left: 0, right: 0, alignItems: 'flex-end', pointerEvents: 'box-none' },
  actions: {
    width: '100%',
    maxWidth: 480,
    gap: Space[2],
    paddingHorizontal: Layout.screenPaddingH,
    paddingBottom: Space[4] + BUTTON + Space[3],
  },
});
