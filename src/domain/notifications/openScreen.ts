/** The screens to which toasts and notifications lead. */
type ToldScreen = 'Orders' | 'OnlineOrdersDashboard';

let open: (name: ToldScreen) => boolean = () => true;

/**
 * For code that may not import screens. Does nothing until the app's root has said how a screen is opened. False: it would
 * close a form in which somebody types.
 */
export const openScreen = (name: ToldScreen): boolean => open(name);

export function setScreenOpener(opener: typeof open): void {
  open = opener;
}
