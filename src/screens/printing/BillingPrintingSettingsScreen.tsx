import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { Segments } from '@/components/Segments';
import { useTabQuestion } from '@/components/useLeaveQuestion';
import { dialogs } from '@/platform/dialogs';
import { navigateIfReady } from '@/screens/navigationRef';
import { Colors, PosIcons, Space, Type } from '@/theme';
import { Notice } from './Notice';
import { BillingPrinterCard } from './printers/BillingPrinterCard';
import { EasyConnectCard } from './printers/EasyConnectCard';
import { KitchenPrinterCard } from './printers/KitchenPrinterCard';
import { NetworkPrinterCard } from './printers/NetworkPrinterCard';
import { PrinterSetupCard } from './printers/PrinterSetupCard';
import { TestPrints } from './printers/TestPrints';
import { usePrinterSetUp } from './printers/usePrinterSetUp';
import { TaxInvoiceSettingsPanel } from './restaurant/TaxInvoiceSettingsPanel';
import { BillingTab } from './settings/BillingTab';
import { FlowTab } from './settings/FlowTab';
import { KotTab } from './settings/KotTab';
import { QuickModes } from './settings/QuickModes';
import { WhatsAppReceiptCard } from './settings/WhatsAppReceiptCard';

const TABS = [
  { key: 'billing', label: 'Billing', icon: PosIcons.orders, Content: BillingTab },
  { key: 'tax', label: 'Tax', icon: 'calculator-outline', Content: TaxInvoiceSettingsPanel },
  { key: 'kot', label: 'KOT', icon: PosIcons.dineIn, Content: KotTab },
  { key: 'flow', label: 'Flow', icon: 'options-outline', Content: FlowTab },
] as const;

const GUIDE = [
  '1. Turn on printer',
  '2. Pair in phone Bluetooth',
  '3. Scan here → select printer',
  '4. Run test prints',
  'Allow Bluetooth if Android prompts.',
].join('\n');

/** The printers come first, because most settings below need one. */
export function BillingPrintingSettingsScreen() {
  const setUp = usePrinterSetUp();
  const [tab, setTab] = useState<(typeof TABS)[number]['key']>('billing');
  const leaveTab = useTabQuestion();
  const { Content } = TABS.find(({ key }) => key === tab)!;
  const { isNative, queue } = setUp;
  return (
    <Page>
      <Text style={styles.intro}>Connect printer first. Advanced billing and KOT settings are below.</Text>
      {isNative ? (
        <Notice
          icon={PosIcons.check}
          tone="success"
          text={`Native printer: ready · Queue: ${queue.outstanding}${queue.busy ? ' (printing…)' : ''}`}
        />
      ) : (
        <Notice
          icon={PosIcons.alert}
          tone="warning"
          text="Native printer: not linked (Android dev/release app only — rebuild after adding the printer module)"
        />
      )}
      {isNative && <EasyConnectCard setUp={setUp} />}
      {isNative && <PrinterSetupCard setUp={setUp} />}
      <BillingPrinterCard setUp={setUp} />
      <Notice
        icon={PosIcons.info}
        tone="info"
        text="Bluetooth and Wi‑Fi/LAN ESC/POS printers both use this native Android app. Existing Bluetooth printers keep working with the same saved address."
      />
      {isNative && <NetworkPrinterCard setUp={setUp} />}
      <KitchenPrinterCard setUp={setUp} />
      <WhatsAppReceiptCard />
      <Segments
        value={tab}
        options={TABS}
        onChange={(next) => next !== tab && void leaveTab(() => setTab(next))}
      />
      <View style={styles.tab}>
        <Content />
      </View>
      <RowGroup>
        <Row
          label="Receipt layout preview"
          hint="Same bitmap as thermal print — word wrap, Hindi columns, paper width"
          onPress={() => navigateIfReady('ReceiptPreview')}
        />
      </RowGroup>
      <TestPrints />
      <QuickModes />
      <RowGroup title="Need help connecting?">
        <Row
          label="View setup guide"
          icon="help-circle-outline"
          onPress={() => void dialogs.alert('Printer setup', GUIDE)}
        />
      </RowGroup>
    </Page>
  );
}

const styles = StyleSheet.create({
  intro: { ...Type.body, color: Colors.textSecondary },
  tab: { gap: Space[4] },
});
