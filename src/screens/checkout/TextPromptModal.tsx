import { useState } from 'react';
import { type KeyboardTypeOptions, StyleSheet, Text, TextInput } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import { Icon, type IconName } from '@/components/Icon';
import { SheetFor, type SheetState } from '@/components/SheetFor';
import { useFocusOnArrival } from '@/components/useFocusOnArrival';
import { Colors, FontSize, Frame, Layout, NoOutline, Space, Type } from '@/theme';

export interface TextPromptRequest {
  title: string;
  message?: string;
  initialValue?: string;
  keyboardType?: KeyboardTypeOptions;
  /** Gets the trimmed text. */
  onSubmit: (text: string) => void;
}

interface Props {
  /** Null closes it. */
  request: TextPromptRequest | null;
  onClose: () => void;
}

function iconOf(title: string): IconName {
  const text = title.toLowerCase();
  if (text.includes('discount')) return 'pricetag-outline';
  if (text.includes('note')) return 'document-text-outline';
  return /transfer|table/.test(text) ? 'swap-horizontal-outline' : 'pencil-outline';
}

export const TextPromptModal = ({ request, onClose }: Props) => (
  <SheetFor subject={request}>
    {(asked, sheet) => <TextPrompt {...sheet} {...asked} onClose={onClose} />}
  </SheetFor>
);

function TextPrompt({
  onClose,
  onSubmit,
  ...prompt
}: TextPromptRequest & Pick<Props, 'onClose'> & SheetState) {
  const { title, message, initialValue = '', keyboardType, ...sheet } = prompt;
  const [text, setText] = useState(initialValue);
  const field = useFocusOnArrival();
  const submit = () => {
    onSubmit(text.trim());
    onClose();
  };
  return (
    <BottomSheet
      centred
      {...sheet}
      onClose={onClose}
      title={title}
      icon={<Icon name={iconOf(title)} color={Colors.primary} />}
      footer={<DialogButtons label="Save" onCancel={onClose} onSubmit={submit} />}
    >
      {message ? <Text style={[Type.body, { color: Colors.textMutedStrong }]}>{message}</Text> : null}
      <TextInput
        ref={field}
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        keyboardType={keyboardType}
        accessibilityLabel={title}
        style={styles.input}
      />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  input: {
    ...Frame.md,
    ...NoOutline,
    minHeight: Layout.inputHeight,
    paddingHorizontal: Space[4],
    fontSize: FontSize.lg,
    color: Colors.textPrimary,
    borderColor: Colors.primary,
  },
});
