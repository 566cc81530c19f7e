/*
 * What every screen is made of. `LocationMapPickerModal` is imported from its own file, for it brings the map with it;
 * so are the scenes and figures of `./illustrations`.
 */

export { AccessDeniedAdmin } from './AccessDeniedAdmin';
export { AccessGate } from './AccessGate';
export { AnimatedChef } from './AnimatedChef';
export { Badge } from './Badge';
export { BottomSheet } from './BottomSheet';
export { Button } from './Button';
export { ChipRow } from './ChipRow';
export { EmptyState } from './EmptyState';
export { ErrorState } from './ErrorState';
export { FilterChip } from './FilterChip';
export { Icon, type IconName } from './Icon';
export { AppIllustration } from './illustrations/AppIllustration';
export { LoadingState } from './LoadingState';
export { ModalLayer } from './ModalLayer';
export { NativeSplashMark } from './NativeSplashMark';
export { OptionRow } from './OptionRow';
export { OptionSheet, type SheetOption } from './OptionSheet';
export { ProcessingOverlay } from './ProcessingOverlay';
export { RetryState } from './RetryState';
export { Stepper } from './Stepper';
export { SuccessState } from './SuccessState';
export { SwitchRow } from './SwitchRow';
export { TavolPremiumLoader } from './TavolPremiumLoader';
export { TextField } from './TextField';
export { ToastHost } from './ToastHost';
