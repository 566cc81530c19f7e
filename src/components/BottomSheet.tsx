import { memo, type ReactNode, useEffect, useRef, useState } from 'react';
import {
  Animated,
  Easing,
  KeyboardAvoidingView,
  PanResponder,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { noteIgnored } from '@/platform/secondTap';
import { BorderRadius, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { glide, NATIVE_DRIVER, quickly } from './animation';
import { CloseButton } from './CloseButton';
import { ModalLayer } from './ModalLayer';
import { useIsLowWindow, useTabletLayout } from './useTabletLayout';

interface Props {
  open: boolean;
  /** The close button, the backdrop, the Back key and a drag call it; the sheet closes when `open` turns false. */
  onClose: () => void;
  /** Called when the sheet has left the screen. Open the next sheet from here. */
  onClosed?: () => void;
  title: string;
  subtitle?: string;
  /** Stands before the title. */
  icon?: ReactNode;
  /** A button beside the one that closes. */
  action?: ReactNode;
  /** Stays in view below the content: the buttons that finish the job. */
  footer?: ReactNode;
  /**
   * It only waits for the server's answer, and then goes by itself. Until then it can be closed. Any other tap was meant
   * for what comes next and counts as ignored; so does a tap beside the sheet, though that closes it.
   */
  isFinishing?: boolean;
  /** The content scrolls by itself, as a long list does. */
  ownScroll?: boolean;
  /** On a tablet: a centred dialog of this width, or a panel along the right edge. */
  tabletWidth?: number;
  tabletSide?: boolean;
  /** A centred dialog on phones too. */
  centred?: boolean;
  /** As a part of the window's height. */
  maxHeight?: number;
  children: ReactNode;
}

/** Slides up from the bottom of a phone. Its content is mounted anew, and so starts afresh, at each opening. */
export function BottomSheet({ open, onClosed, ...sheet }: Props) {
  const [present, setPresent] = useState(open);
  if (open && !present) setPresent(true);
  if (!present) return null;
  return (
    <Sheet
      {...sheet}
      open={open}
      onGone={() => {
        setPresent(false);
        onClosed?.();
      }}
    />
  );
}

/** While the sheet slides away it keeps showing its last content: its owner has often cleared the record already. */
const Kept = memo(
  ({ children }: { open: boolean; children: ReactNode }) => children,
  (_before, next) => !next.open,
);

function Sheet({
  open,
  onClose,
  onGone,
  title,
  subtitle,
  icon,
  action,
  footer,
  isFinishing = false,
  ownScroll = false,
  tabletWidth = 480,
  tabletSide = false,
  centred = false,
  maxHeight = 0.88,
  children,
}: Omit<Props, 'onClosed'> & { onGone: () => void }) {
  const insets = useSafeAreaInsets();
  const { isTablet, windowWidth, windowHeight } = useTabletLayout();
  const placement = centred ? 'centre' : !isTablet ? 'bottom' : tabletSide ? 'side' : 'centre';
  const { shown, drag, panHandlers } = useSheetMotion(open, onClose, onGone);

  const away = (distance: number) => shown.interpolate({ inputRange: [0, 1], outputRange: [distance, 0] });
  const motion = {
    bottom: { transform: [{ translateY: away(windowHeight) }, { translateY: drag }] },
    centre: { opacity: shown, transform: [{ translateY: away(24) }] },
    side: { transform: [{ translateX: away(tabletWidth) }] },
  }[placement];
  const size = {
    bottom: { maxHeight: maxHeight * windowHeight, paddingBottom: Math.max(insets.bottom, Space[4]) },
    centre: { width: Math.min(tabletWidth, windowWidth - 48), maxHeight: maxHeight * windowHeight },
    side: { width: tabletWidth, paddingTop: insets.top + Space[2], paddingBottom: insets.bottom },
  }[placement];

  const bodyStyle = placement === 'side' ? styles.fill : styles.shrink;

  return (
    <ModalLayer open={open} onRequestClose={onClose} accessibilityLabel={title}>
      <KeyboardAvoidingView behavior="padding" style={[styles.screen, styles[`${placement}Screen`]]}>
        <Animated.View
          // In a browser the sheet itself takes the focus when it opens. Otherwise its first button would have it,
          // and an Enter key meant for the screen below would press that button.
          tabIndex={-1}
          style={[styles.sheet, styles[placement], size, motion]}
        >
          <Kept open={open}>
            <View {...(placement === 'bottom' ? panHandlers : null)}>
              {placement === 'bottom' && <View style={styles.handle} />}
              <SheetHeader title={title} subtitle={subtitle} icon={icon} action={action} onClose={onClose} />
            </View>
            <View onTouchStart={isFinishing ? noteIgnored : undefined} style={bodyStyle}>
              {ownScroll ? (
                <View style={bodyStyle}>{children}</View>
              ) : (
                <ScrollView
                  style={placement === 'side' ? styles.fill : styles.scroll}
                  contentContainerStyle={styles.content}
                  keyboardShouldPersistTaps="handled"
                >
                  {children}
                </ScrollView>
              )}
              {footer ? <SheetFooter>{footer}</SheetFooter> : null}
            </View>
          </Kept>
        </Animated.View>
        {/* No Pressable: it would be one more stop for keyboards and screen readers, which have "Close". */}
        <Animated.View style={[styles.backdrop, { opacity: shown }]}>
          <View
            style={styles.screen}
            importantForAccessibility="no"
            accessibilityLabel="Dismiss"
            onStartShouldSetResponder={() => true}
            onResponderRelease={() => {
              if (isFinishing) noteIgnored();
              onClose();
            }}
          />
        </Animated.View>
      </KeyboardAvoidingView>
    </ModalLayer>
  );
}

/** For content with buttons of its own: it puts them in here, as its last part, below the list that scrolls. */
export function SheetFooter({ children }: { children: ReactNode }) {
  return <View style={[styles.footer, useIsLowWindow() && styles.lowFooter]}>{children}</View>;
}

function SheetHeader({
  title,
  subtitle,
  icon,
  action,
  onClose,
}: Pick<Props, 'title' | 'subtitle' | 'icon' | 'action' | 'onClose'>) {
  return (
    <View style={[styles.header, useIsLowWindow() && styles.lowHeader]}>
      {icon}
      <View style={styles.titles}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
      </View>
      {action}
      <CloseButton onPress={onClose} />
    </View>
  );
}

const SLIDE_IN_MS = 220;
const SLIDE_OUT_MS = 180;

function useSheetMotion(open: boolean, onClose: () => void, onGone: () => void) {
  const [shown] = useState(() => new Animated.Value(0));
  const [drag] = useState(() => new Animated.Value(0));
  // A drag or a slide lasts longer than one draw: it must call the owner's newest functions.
  const latest = useRef({ open, onClose, onGone });
  useEffect(() => {
    latest.current = { open, onClose, onGone };
  });

  useEffect(() => {
    const slide = open
      ? glide(shown, 1, SLIDE_IN_MS, quickly)
      : glide(shown, 0, SLIDE_OUT_MS, Easing.in(Easing.quad));
    slide.start(({ finished }) => {
      if (finished && !open) latest.current.onGone();
    });
    return () => slide.stop();
  }, [open, shown]);

  const [responder] = useState(() => {
    const springBack = () =>
      Animated.spring(drag, {
        toValue: 0,
        speed: 22,
        bounciness: 0,
        useNativeDriver: NATIVE_DRIVER,
      }).start();
    return PanResponder.create({
      onMoveShouldSetPanResponder: (_event, { dx, dy }) => Math.abs(dy) > 6 && Math.abs(dy) > Math.abs(dx),
      onPanResponderMove: (_event, { dy }) => drag.setValue(Math.max(0, dy)),
      onPanResponderRelease: (_event, { dy, vy }) => {
        if (dy < 120 && vy < 1.2) return springBack();
        latest.current.onClose();
        // The owner may ask first whether to drop what was typed. If the sheet is still open then, it slides back to
        // its place.
        setTimeout(() => latest.current.open && springBack(), 100);
      },
      onPanResponderTerminate: springBack,
    });
  });
  return { shown, drag, panHandlers: responder.panHandlers };
}

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, zIndex: -1, backgroundColor: Colors.overlay },
  screen: { flex: 1 },
  bottomScreen: { justifyContent: 'flex-end', alignItems: 'center' },
  centreScreen: { justifyContent: 'center', alignItems: 'center' },
  sideScreen: { flexDirection: 'row', justifyContent: 'flex-end' },
  sheet: {
    flexShrink: 1,
    overflow: 'hidden',
    outlineWidth: 0,
    boxShadow: '0 0 32px rgba(12, 74, 110, 0.24)',
    backgroundColor: Colors.surface,
  },
  bottom: {
    width: '100%',
    maxWidth: 640,
    borderTopLeftRadius: Layout.sheetRadius,
    borderTopRightRadius: Layout.sheetRadius,
  },
  centre: { borderRadius: Layout.sheetRadius, paddingTop: Space[2], paddingBottom: Space[2] },
  side: { borderTopLeftRadius: Layout.sheetRadius, borderBottomLeftRadius: Layout.sheetRadius },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 4,
    marginTop: Space[2],
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.borderStrong,
  },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    paddingTop: Space[3],
    paddingBottom: Space[3],
    paddingLeft: Space[5],
    paddingRight: Space[4],
  },
  lowHeader: { paddingTop: Space[1], paddingBottom: Space[1] },
  titles: { flex: 1, gap: Space[0.5] },
  // In a browser a drag over the title would otherwise select its words, and selecting text ends the drag.
  title: { ...Type.h3, fontWeight: FontWeight.bold, userSelect: 'none', color: Colors.textPrimary },
  subtitle: {
    ...Type.label,
    fontWeight: FontWeight.regular,
    userSelect: 'none',
    color: Colors.textSecondary,
  },
  scroll: { flexGrow: 0, flexShrink: 1 },
  fill: { flex: 1 },
  content: { gap: Space[3], paddingHorizontal: Space[5], paddingTop: Space[1], paddingBottom: Space[4] },
  shrink: { flexShrink: 1 },
  footer: {
    gap: Space[2],
    paddingHorizontal: Space[5],
    paddingVertical: Space[3],
    borderTopWidth: Layout.divider,
    borderColor: Colors.divider,
  },
  lowFooter: { paddingVertical: Space[2] },
});
