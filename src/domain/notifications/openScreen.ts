/** The screens to which toasts and notifications lead. */
export type ToldScreen = 'Orders' | 'OnlineOrdersDashboard';

let open: (name: ToldScreen) => void = () => undefined;

/** For code that may not import screens. Does nothing until the app's root has said how a screen is opened. */
export const openScreen = (name: ToldScreen): void => open(name);

export function setScreenOpener(opener: typeof open): void {
  open = opener;
}
