export function LastQrVoiceButton() {
  return null;
}
