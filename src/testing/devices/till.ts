import { Device, type Person } from './device';
import type { Load } from './freshModules';
import type { Surroundings } from './surroundings';

/** The keys of the cart, the held orders and the sales. */
const TILL_KEYS = /tavolex-cart|tavolex-hold|offline_orders|unfinished_sales/;
const PRINTER = 'tcp://192.168.1.50';

const open = (load: Load) => ({
  ...load<typeof import('@/domain/cart/cartStore')>('@/domain/cart/cartStore'),
  ...load<typeof import('@/domain/holds/holdOrderStore')>('@/domain/holds/holdOrderStore'),
  ...load<typeof import('@/domain/checkout/checkout')>('@/domain/checkout/checkout'),
  ...load<typeof import('@/domain/checkout/saleEnd')>('@/domain/checkout/saleEnd'),
  ...load<typeof import('@/domain/checkout/cartMoves')>('@/domain/checkout/cartMoves'),
  ...load<typeof import('@/domain/checkout/offlineStore')>('@/domain/checkout/offlineStore'),
  ...load<typeof import('@/domain/checkout/unpaidSales')>('@/domain/checkout/unpaidSales'),
  ...load<typeof import('@/domain/orders/rules/cartLines')>('@/domain/orders/rules/cartLines'),
  ...load<typeof import('@/domain/notifications/toastStore')>('@/domain/notifications/toastStore'),
  ...load<typeof import('@/domain/sync/connectivityRecovery')>('@/domain/sync/connectivityRecovery'),
  ...load<typeof import('@/platform/till')>('@/platform/till'),
  ...load<typeof import('@/screens/checkout/draftPrint')>('@/screens/checkout/draftPrint'),
});

/** The tablet at the counter. */
export class Till extends Device<ReturnType<typeof open>> {
  protected override readonly slowKeys = TILL_KEYS;
  protected readonly open = open;
  /** The short messages that staff have seen, as "title: subtitle". */
  readonly told: string[] = [];
  onTold: (title: string, subtitle: string) => void = () => undefined;

  constructor(around: Surroundings) {
    super('till', around);
    const printer = { id: PRINTER, address: PRINTER, name: 'Printer' };
    this.keepSettings({ 'tavolex-printer-prefs-v1': { kitchenPrinter: printer, billingPrinter: printer } });
  }

  protected override install(): void {
    this.told.length = 0;
    const hear = ({ title, subtitle = '' }: { title: string; subtitle?: string }) => {
      this.told.push([title, subtitle].filter(Boolean).join(': '));
      this.onTold(title, subtitle);
      return '';
    };
    // Heard before the app decides whether a message is shown.
    this.app.useToastStore.setState({ enqueue: hear });
    this.app.useToastStore.subscribe(({ queue }, before) => {
      if (queue !== before.queue) queue.forEach(hear);
    });
  }

  override async start(): Promise<void> {
    await super.start();
    void this.app.askAboutLeftSales();
  }

  override async signIn(person: Person): Promise<void> {
    await super.signIn(person);
    void this.app.askAboutLeftSales();
  }

  /** Taps the button with this text in every open question that has it. */
  answer(text: string): void {
    this.app.device.set('dialogs.answer', text);
  }
}
