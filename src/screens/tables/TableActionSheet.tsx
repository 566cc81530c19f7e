/*
 * Shows one table's actions in a sheet with two bodies: one answers a guest's order when
 * `subject.asks` is set, the other serves the running order. `subject` stays tied to the order the
 * sheet was opened for, while `table` may change underneath it. Both bodies and the rejection
 * share one `useOneJob`, whose `job` tells whether an action is under way. The sheet asks to be
 * closed when its subject has gone, but not in the middle of a job.
 */
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { Button } from '@/components/Button';
import { Icon, type IconName } from '@/components/Icon';
import { OptionRow } from '@/components/OptionRow';
import { OptionSheet } from '@/components/OptionSheet';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { SwitchRow } from '@/components/SwitchRow';
import { useOneJob } from '@/components/useOneJob';
import { isPaidAndWaiting } from '@/domain/orders/rules/acceptance';
import { isOnlyTyped } from '@/domain/tables/dineIn/dineInOverlay';
import { tableLabel } from '@/domain/tables/tableTexts';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Colors, Space, Type } from '@/theme';
import { isServerId } from '@/utils/ids';
import { formatWholeRupees } from '@/utils/money';
import { freeTableWithoutBill } from './freeTable';
import { acceptGuestQrOrderFromTable, REJECT_REASONS, rejectGuestQrOrder } from './guestOrders';
import { openTableForAction } from './openTable';
import {
  formatTableOrderPreviewLabel,
  orderPreviewCustomerName,
  orderPreviewTotal,
  owedToGuest,
} from './orderTexts';
import { LONG_SITTING_MINUTES, useMinutesSince } from './picker/useMinutesSince';
import { repeatVoice } from './repeatVoice';
import { hasOtherOrders, listedOrder, type TableInHand } from './tableInHand';
import { hasGone, type Subject } from './tableSubject';
import { printGuestQrKotNow, printRunningTableKot } from './tableTickets';
import { useGuestTicketSwitch } from './useGuestTicketSwitch';

interface Props {
  open: boolean;
  /** The table's newest state, also while the sheet is open. */
  table: TableInHand;
  /** The order for which the sheet was opened. */
  subject: Subject;
  /**
   * A request to the parent, which owns `open`; the sheet doesn't hide itself. It can come from
   * the user, from a finished job or from the subject having gone.
   */
  onClose: () => void;
  onClosed: () => void;
}

/**
 * Names the action that is running, so that a row can tell its own job from another's: the reject
 * row spins only for "reject" but is disabled during any of them.
 */
type Job = 'order' | 'addItems' | 'bill' | 'kot' | 'free' | 'reject' | 'accept';

/** What staff can do at a table: serve its running order, or answer a guest's order that waits for them. */
export function TableActionSheet({ open, table, subject, onClose, onClosed }: Props) {
  const { t } = useTranslation();
  const jobs = useOneJob<Job>();
  const { job, run } = jobs;
  const [isAskingWhy, setAskingWhy] = useState(false);
  // An action can itself make the subject go, for example by freeing the table. Waiting for `job
  // === null` keeps the sheet from closing under an action that still has to finish.
  const isOver = open && job === null && hasGone(table, subject);
  // Done in an effect because `onClose` changes the parent's state, which must not happen while
  // this component renders.
  useEffect(() => {
    if (isOver) onClose();
  }, [isOver, onClose]);

  // May be missing when the table no longer lists the order. Then the total is 0, `about` is
  // undefined and the subtitle is only its first part.
  const order = listedOrder(table, subject.orderId);
  const total = order ? orderPreviewTotal(order) : 0;
  // A paid, waiting order with a server id and a total of 420 gives four parts: label, customer,
  // amount, paid. Without a server id only the last two remain, and a total of 0 is left out.
  const about = order && [
    // While the server hasn't given the order a number, leave it out: nobody could look for it.
    ...(isServerId(subject.orderId)
      ? [formatTableOrderPreviewLabel(order), orderPreviewCustomerName(order, t)]
      : []),
    ...(total > 0 ? [formatWholeRupees(total)] : []),
    ...(isPaidAndWaiting(order) ? [t.tablePaidShort] : []),
  ];
  // Staff answer the order that they have read, even if another guest has ordered at the table meanwhile.
  const asked = subject.asks ? { ...table, chosenOrderId: subject.orderId } : table;
  // The bodies receive `asked` under the name `table`, so their actions work on the order chosen
  // above without knowing about it. The sheet's title still uses the original table.
  const actions = { ...jobs, table: asked, subject, onClose };
  return (
    <>
      <BottomSheet
        centred
        open={open}
        // Stays open while a job runs: the job will open another window, or say why it could not.
        onClose={() => job === null && onClose()}
        onClosed={onClosed}
        tabletWidth={460}
        maxHeight={0.94}
        title={`${tableLabel(table.row)} · ${subject.asks ? t.tablePendingShort : t.tableOccupiedShort}`}
        subtitle={[t.tableOpenOrder, ...(about ?? [])].join(' · ')}
      >
        {subject.asks ? (
          <WaitingOrder {...actions} onReject={() => setAskingWhy(true)} />
        ) : (
          <RunningOrder {...actions} />
        )}
      </BottomSheet>
      <OptionSheet
        open={open && isAskingWhy}
        onClose={() => setAskingWhy(false)}
        title={t.tableQrRejectSheetTitle}
        subtitle={t.tableQrRejectSheetSubtitle}
        options={REJECT_REASONS.map(({ code, text }) => ({ key: code, label: t[text] }))}
        onSelect={(code) => {
          // Goes through the same `run` as the other actions, under the name that the reject row
          // checks for its spinner.
          void run('reject', async () => {
            // The sheet closes only when the rejection reports success; otherwise it stays open
            // and staff can try again.
            if (await rejectGuestQrOrder(asked, code)) onClose();
          });
        }}
      />
    </>
  );
}

/**
 * Taking the type from `useOneJob<Job>` ties `buttonOf` to the names in `Job`, so a misspelt job
 * doesn't compile.
 */
type Actions = Pick<Props, 'table' | 'subject' | 'onClose'> & ReturnType<typeof useOneJob<Job>>;

function WaitingOrder({ table, subject, job, buttonOf, onReject }: Actions & { onReject: () => void }) {
  const { t } = useTranslation();
  const tickets = useGuestTicketSwitch();
  // With the switch off but tickets and a printer present, an addition still prints, while a first
  // order doesn't. Without a printer neither prints.
  const isAddition = subject.asks === 'addition';
  // Added dishes get their ticket whatever the switch says, so it isn't shown for them.
  const prints = (tickets.isOn || isAddition) && tickets.hasTickets && tickets.hasPrinter;
  // Looked up again on each render, so a new version of the order reaches the steady taps below.
  // If the order isn't listed, their key is the text "undefined".
  const order = listedOrder(table, subject.orderId);
  // The guest may add a dish while a finger is on its way to "Accept".
  const steady = useSteadyTaps(String(order?.version));
  // For the controls that don't take their props from `buttonOf`: the ticket switch and the reject
  // row have to be disabled by hand.
  const isBusy = job !== null;
  // Kept in a variable because its press handler must be wrapped in `steady`. In the button below,
  // `onPress` therefore has to come after the spread, or the unwrapped handler would win. `prints`
  // is the same value that picks the label, so the button does what it says.
  const accept = buttonOf('accept', () => acceptGuestQrOrderFromTable(table, prints));
  // The last choice for the reject row: an addition has its own hint, and a text about what is
  // owed to the guest comes before this one.
  const rejectHint = hasOtherOrders(table) ? t.tableRejectOneHint : t.tableRejectQrActionHint;
  return (
    <>
      <Banner icon="notifications" text={isAddition ? t.tableAdditionBanner : t.tableQrOccupiedBanner} />
      {tickets.hasPrinter && !isAddition && (
        <SwitchRow
          label={t.tableAcceptPrintKotToggle}
          hint={prints ? t.tableAcceptPrintKotOn : t.tableAcceptPrintKotOff}
          value={prints}
          disabled={isBusy || !tickets.hasTickets}
          onValueChange={tickets.setOn}
        />
      )}
      <Animated.View style={steady.look}>
        <Button
          size="lg"
          label={prints ? t.tableAcceptAndPrintKot : t.tableAcceptQrOrder}
          {...accept}
          onPress={steady(accept.onPress)}
        />
      </Animated.View>
      <OptionRow
        icon="print-outline"
        label={t.tablePrintKotManual}
        description={t.tablePrintKotManualHint}
        {...buttonOf('kot', () => printGuestQrKotNow(table))}
      />
      <RepeatVoice />
      <Animated.View style={steady.look}>
        <OptionRow
          tone="destructive"
          icon="close-circle-outline"
          label={t.tableRejectQrConfirm}
          description={isAddition ? t.tableRejectAdditionHint : owedToGuest(order, t) || rejectHint}
          loading={job === 'reject'}
          disabled={isBusy}
          onPress={steady(() => {
            void triggerHaptic('light');
            // Rejects nothing yet: it only opens the list of reasons, and the job starts when one
            // is picked.
            onReject();
          })}
        />
      </Animated.View>
    </>
  );
}

/**
 * Three of the actions differ only in the target they give to `openTableForAction`. Freeing the
 * table is the only one handed `onClose`, so that `freeTableWithoutBill` can close the sheet
 * itself. The ticket row is left out for an order that `isOnlyTyped` recognises.
 */
function RunningOrder({ table, subject, buttonOf, onClose }: Actions) {
  const { t } = useTranslation();
  // Null when no time can be told, which hides the banner. Otherwise it appears from exactly
  // `LONG_SITTING_MINUTES` onwards.
  const minutes = useMinutesSince(listedOrder(table, subject.orderId)?.createdAt);
  return (
    <>
      <Text style={styles.intro}>{t.tableRunningOrderSubtitle}</Text>
      {minutes !== null && minutes >= LONG_SITTING_MINUTES && (
        <Banner icon="time-outline" text={t.tableStaleOccupancyHint} />
      )}
      <OptionRow
        icon="receipt-outline"
        label={t.tableViewRunningOrder}
        description={t.tableViewRunningOrderHint}
        {...buttonOf('order', () => openTableForAction(table, 'order'))}
      />
      <OptionRow
        icon="add-circle-outline"
        label={t.tableAddMoreItems}
        description={t.tableAddMoreItemsHint}
        {...buttonOf('addItems', () => openTableForAction(table, 'addItems'))}
      />
      {!isOnlyTyped(subject.orderId) && (
        <OptionRow
          icon="print-outline"
          label={t.tablePrintRunningKot}
          description={t.tablePrintRunningKotHint}
          {...buttonOf('kot', () => printRunningTableKot(table))}
        />
      )}
      <RepeatVoice />
      <Button
        size="lg"
        label={t.tableGenerateBill}
        {...buttonOf('bill', () => openTableForAction(table, 'bill'))}
      />
      <OptionRow
        tone="destructive"
        icon="exit-outline"
        label={t.tableFreeTable}
        description={t.tableFreeTableHint}
        {...buttonOf('free', () => freeTableWithoutBill(table, onClose))}
      />
    </>
  );
}

/**
 * Stands outside the shared job: it can be pressed while another action runs and doesn't block
 * any.
 */
function RepeatVoice() {
  const { t } = useTranslation();
  return (
    <OptionRow
      icon="volume-high-outline"
      label={t.tableRepeatVoice}
      description={t.tableRepeatVoiceHint}
      onPress={() => {
        // Not awaited, so the voice doesn't have to wait for the vibration.
        void triggerHaptic('light');
        repeatVoice();
      }}
    />
  );
}

function Banner({ icon, text }: { icon: IconName; text: string }) {
  return (
    <View style={styles.banner}>
      <Icon name={icon} size={20} color={Colors.badge.warning.text} />
      <Text style={styles.bannerText}>{text}</Text>
    </View>
  );
}

/**
 * `flex: 1` on the banner's text limits it to the space beside the icon, so a long hint wraps
 * instead of running out of the row.
 */
const styles = StyleSheet.create({
  intro: { ...Type.label, color: Colors.textSecondary },
  banner: {
    flexDirection: 'row',
    gap: Space[2],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.warningBg,
  },
  bannerText: { ...Type.label, flex: 1, color: Colors.badge.warning.text },
});
