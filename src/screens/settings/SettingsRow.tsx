/*
 * Draws the rows of the settings page from their entries. An ordinary row opens a screen or runs a
 * job, while the stock deduction row is a switch bound to the settings store.
 */
import { Row } from '@/components/Row';
import { SwitchRow } from '@/components/SwitchRow';
import { useOneJob } from '@/components/useOneJob';
import { showToastDone } from '@/domain/notifications/toastStore';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { navigateIfReady } from '@/screens/navigationRef';
import type { SettingsEntry } from './settingsGroups';

export function SettingsRow({ entry }: { entry: SettingsEntry }) {
  const { run } = useOneJob();
  const { title, subtitle, icon, value, danger, opens, does } = entry;
  // `opens` wins over `does`. An entry with neither gets no press handler and merely shows its
  // value. Jobs go through `run` under one fixed key, and each row has its own `useOneJob`.
  const press = opens ? () => navigateIfReady(opens) : does && (() => run('press', does));
  return <Row label={title} hint={subtitle} icon={icon} value={value} destructive={danger} onPress={press} />;
}

/** A switch for this device only: nothing is sent to the server. */
export function StockDeductionRow({ entry: { title, subtitle, icon } }: { entry: SettingsEntry }) {
  const { t } = useTranslation();
  const isOn = usePosSettingsStore((store) => store.stockDeductionEnabled);
  const setOn = usePosSettingsStore((store) => store.setStockDeductionEnabled);
  // The toast goes by `next`, because `isOn` still holds the value from before the change here.
  const change = (next: boolean) => {
    void triggerHaptic('light');
    setOn(next);
    showToastDone(
      next
        ? { title: t.stockDeductionOn, subtitle: t.stockDeductionOnSub }
        : { title: t.stockDeductionOff, subtitle: t.stockDeductionOffSub },
    );
  };
  return <SwitchRow label={title} hint={subtitle} icon={icon} value={isOn} onValueChange={change} />;
}
