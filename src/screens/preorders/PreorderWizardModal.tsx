interface Props {
  visible: boolean;
  onClose: () => void;
  /** The pre-order is set up; `onClose` follows. */
  onComplete?: () => void;
}

export function PreorderWizardModal(_props: Props) {
  return null;
}
