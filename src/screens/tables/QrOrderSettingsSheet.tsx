interface Props {
  visible: boolean;
  onClose: () => void;
  canManageAutoAccept: boolean;
  title?: string;
}

export function QrOrderSettingsSheet(_props: Props) {
  return null;
}
