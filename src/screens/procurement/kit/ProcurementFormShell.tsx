import type { ReactNode } from 'react';
import { HeaderButton } from '@/components/HeaderButton';
import { Page } from '@/components/Page';
import { useScreenHeader } from '@/components/ScreenHeader';

interface Props {
  title: string;
  subtitle?: string;
  saveLabel: string;
  saving: boolean;
  onSave: () => void;
  children: ReactNode;
}

/** The frame of a long form. Its button to save is in the header, where it stays in view. */
export function ProcurementFormShell({ title, subtitle, saveLabel, saving, onSave, children }: Props) {
  useScreenHeader({
    title,
    subtitle,
    right: <HeaderButton label={saveLabel} loading={saving} onPress={onSave} />,
  });
  return <Page width={720}>{children}</Page>;
}
