interface Props {
  visible: boolean;
  onClose: () => void;
}

export function ReviewOrderModal(_props: Props) {
  return null;
}
