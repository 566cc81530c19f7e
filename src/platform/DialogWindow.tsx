import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import {
  Animated,
  KeyboardAvoidingView,
  Modal,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  TextInput,
  useWindowDimensions,
  View,
} from 'react-native';
import { BorderRadius, Colors, FontSize, FontWeight, Layout, NoOutline, Space, Type } from '@/theme';
import { noteUnasked } from './secondTap';
import { TouchArea } from './TouchArea';
import type { DialogButton } from './types';

export interface OpenDialog {
  id: number;
  title: string;
  message: string;
  buttons: readonly DialogButton[];
  /** The dialog only tells something: Back or a tap beside it closes it. */
  isNotice: boolean;
  /** Only in a dialog that asks for a text. */
  field?: { value: string; placeholder?: string };
  /** `text` is what the prompt's field holds. */
  answer(button: number, text: string): void;
}

const ENTRANCE_MS = 140;

/** A dialog's card over the dimmed screen, in a window of its own above every other. */
export function DialogWindow({ dialog }: { dialog: OpenDialog }) {
  const { title, message, buttons, isNotice, field, answer } = dialog;
  const [text, setText] = useState(field?.value ?? '');
  const fieldRef = useRef<TextInput>(null);
  const { height } = useWindowDimensions();
  const [entrance] = useState(() => new Animated.Value(0));

  useLayoutEffect(noteUnasked, []);
  useEffect(() => {
    Animated.timing(entrance, { toValue: 1, duration: ENTRANCE_MS, useNativeDriver: true }).start();
  }, [entrance]);

  const closeNotice = () => {
    if (isNotice) answer(0, text);
  };

  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      aria-label={title}
      onRequestClose={closeNotice}
      // Not `autoFocus`: a field that takes the focus before its window is shown gets no keyboard.
      onShow={() => fieldRef.current?.focus()}
    >
      <TouchArea>
        <KeyboardAvoidingView
          behavior="padding"
          style={[
            styles.screen,
            // High up: the keyboard then leaves the card free even where it doesn't report its size.
            field && { justifyContent: 'flex-start', paddingTop: height * 0.15 },
          ]}
        >
          {/* No Pressable: the dimmed screen must not take the focus of a keyboard or a screen reader. */}
          <View
            style={styles.backdrop}
            onStartShouldSetResponder={() => true}
            onResponderRelease={closeNotice}
          />
          <Animated.View
            // In a browser the card takes the first focus: its words are read out, and Enter answers nothing by accident.
            tabIndex={-1}
            style={[
              styles.card,
              {
                opacity: entrance,
                transform: [{ scale: entrance.interpolate({ inputRange: [0, 1], outputRange: [0.94, 1] }) }],
              },
            ]}
          >
            <Text style={styles.title} role="heading">
              {title}
            </Text>
            {message ? (
              <ScrollView style={styles.message}>
                <Text style={styles.messageText}>{message}</Text>
              </ScrollView>
            ) : null}
            {field ? (
              <TextInput
                ref={fieldRef}
                style={styles.field}
                value={text}
                onChangeText={setText}
                onSubmitEditing={() => answer(buttons.length - 1, text)}
                placeholder={field.placeholder}
                placeholderTextColor={Colors.textHint}
                aria-label={message || title}
                selectTextOnFocus
                returnKeyType="done"
              />
            ) : null}
            <Buttons buttons={buttons} onPress={(button) => answer(button, text)} />
          </Animated.View>
        </KeyboardAvoidingView>
      </TouchArea>
    </Modal>
  );
}

interface ButtonsProps {
  buttons: readonly DialogButton[];
  onPress: (button: number) => void;
}

/** Two buttons share a row when their texts fit; more, or long ones, are stacked with the way out at the bottom. */
function Buttons({ buttons, onPress }: ButtonsProps) {
  const positions = buttons.map((_, index) => index);
  const waysOut = positions.filter((index) => buttons[index]?.style === 'cancel');
  const choices = positions.filter((index) => buttons[index]?.style !== 'cancel');
  const inRow = buttons.length <= 2;
  const prominence = choices.length === 1 ? 'alone' : 'amongOthers';

  return (
    <ScrollView style={styles.buttons} contentContainerStyle={inRow ? styles.row : styles.stack}>
      {(inRow ? [...waysOut, ...choices] : [...choices, ...waysOut]).map((index) => {
        const { text, style = 'default' } = buttons[index]!;
        const look = looks[style][prominence];
        return (
          <Pressable
            key={index}
            role="button"
            onPress={() => onPress(index)}
            style={({ pressed }) => [
              styles.button,
              inRow && styles.buttonInRow,
              { backgroundColor: pressed ? look.pressed : look.background },
            ]}
          >
            <Text style={[styles.buttonText, { color: look.text }]}>{text}</Text>
          </Pressable>
        );
      })}
    </ScrollView>
  );
}

const wayOut = { background: Colors.surfaceMuted, pressed: Colors.border, text: Colors.textMutedStrong };

/** The only choice of a question is highlighted; of several choices none is. */
const looks = {
  default: {
    alone: { background: Colors.primary, pressed: Colors.primaryPressed, text: Colors.textInverse },
    amongOthers: {
      background: Colors.primarySubtle,
      pressed: Colors.primaryTintBorder,
      text: Colors.primaryPressed,
    },
  },
  destructive: {
    alone: { background: Colors.error, pressed: Colors.badge.error.text, text: Colors.textInverse },
    amongOthers: { background: Colors.errorBg, pressed: Colors.border, text: Colors.badge.error.text },
  },
  cancel: { alone: wayOut, amongOthers: wayOut },
};

const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: Space[6] },
  backdrop: { ...StyleSheet.absoluteFill, backgroundColor: Colors.overlay },
  card: {
    ...NoOutline,
    width: '100%',
    maxWidth: 400,
    maxHeight: '100%',
    padding: Space[6],
    backgroundColor: Colors.surface,
    borderRadius: BorderRadius.xl,
    boxShadow: '0 12px 32px rgba(12, 74, 110, 0.28)',
  },
  title: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  // When the screen is too low, the message gets shorter before the buttons do, down to one line.
  message: { flexGrow: 0, flexShrink: 1000, minHeight: 22, marginTop: Space[2] },
  messageText: { fontSize: FontSize.md, lineHeight: 22, color: Colors.textMutedStrong },
  field: {
    ...NoOutline,
    height: Layout.inputHeight,
    marginTop: Space[4],
    paddingHorizontal: Space[4],
    borderWidth: 1.5,
    borderColor: Colors.primary,
    borderRadius: BorderRadius.md,
    fontSize: FontSize.lg,
    color: Colors.textPrimary,
  },
  buttons: { flexGrow: 0, flexShrink: 1, marginTop: Space[5] },
  // Reversed, so that a pair that doesn't fit side by side stands with its second button on top.
  row: { flexDirection: 'row', flexWrap: 'wrap-reverse', gap: Space[3] },
  stack: { gap: Space[2] },
  button: {
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[4],
    paddingVertical: Space[3],
    borderRadius: BorderRadius.md,
    alignItems: 'center',
    justifyContent: 'center',
  },
  buttonInRow: { flexGrow: 1, minWidth: '45%' },
  buttonText: { fontSize: FontSize.md, fontWeight: FontWeight.bold, textAlign: 'center' },
});
