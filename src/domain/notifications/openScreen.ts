/** The screens to which toasts and notifications lead. */
export type ToldScreen = 'Orders' | 'OnlineOrdersDashboard';

let open: (name: ToldScreen) => void = () => undefined;

/** For code that stands below the screens. Nothing happens until the root has said how a screen is opened. */
export const openScreen = (name: ToldScreen): void => open(name);

export function setScreenOpener(opener: typeof open): void {
  open = opener;
}
