import { useState } from 'react';
import { type KeyboardTypeOptions, StyleSheet, Text, TextInput } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Icon, type IconName } from '@/components/Icon';
import { BorderRadius, FontSize, Layout, Space, Type, useThemeColors } from '@/theme';
import { DialogButtons } from './DialogButtons';

export interface TextPromptRequest {
  title: string;
  message?: string;
  initialValue?: string;
  keyboardType?: KeyboardTypeOptions;
  /** Gets the text without blanks around it. */
  onSubmit: (text: string) => void;
}

interface Props {
  /** Null: closed. */
  request: TextPromptRequest | null;
  onClose: () => void;
}

function iconOf(title: string): IconName {
  const text = title.toLowerCase();
  if (text.includes('discount')) return 'pricetag-outline';
  if (text.includes('note')) return 'document-text-outline';
  return /transfer|table/.test(text) ? 'swap-horizontal-outline' : 'pencil-outline';
}

/** Asks for one text. */
export function TextPromptModal({ request, onClose }: Props) {
  const colors = useThemeColors();
  const [shown, setShown] = useState<TextPromptRequest | null>(null);
  const [text, setText] = useState('');
  if (request && request !== shown) {
    setShown(request);
    setText(request.initialValue ?? '');
  }
  if (!shown) return null;
  const { title, message, keyboardType, onSubmit } = shown;
  const submit = () => {
    onSubmit(text.trim());
    onClose();
  };
  return (
    <BottomSheet
      centred
      open={request !== null}
      onClose={onClose}
      title={title}
      icon={<Icon name={iconOf(title)} color={colors.primary} />}
      footer={<DialogButtons label="Save" onCancel={onClose} onSubmit={submit} />}
    >
      {message ? <Text style={[Type.body, { color: colors.textMutedStrong }]}>{message}</Text> : null}
      <TextInput
        autoFocus
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        keyboardType={keyboardType}
        accessibilityLabel={title}
        style={[styles.input, { color: colors.textPrimary, borderColor: colors.primary }]}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  input: {
    minHeight: Layout.inputHeight,
    paddingHorizontal: Space[4],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.md,
    fontSize: FontSize.lg,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
});
