/*
 * Adds a master record, or edits or deactivates an existing one, of the kind named in the route.
 * With an id, the form is mounted only once the record is loaded, because its starting texts are
 * built at that moment. Saving checks the texts, turns them into a body and then creates or
 * updates. Saving and deactivating share one useWrite, so one busy flag covers both, and both hand
 * it goBack as onDone.
 */
import { useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { AccessDeniedAdmin } from '@/components/AccessDeniedAdmin';
import { Button } from '@/components/Button';
import { Loaded } from '@/components/Loaded';
import { Page } from '@/components/Page';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { inventoryMastersAPI } from '@/domain/inventory/masters/api';
import { getMasterConfig, type InventoryMasterConfig } from '@/domain/inventory/masters/kinds';
import { useMaster } from '@/domain/inventory/masters/queries';
import type { InventoryMasterRecord } from '@/domain/inventory/masters/readRecords';
import { formatMsg, useTranslation } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { isSecondTap } from '@/platform/secondTap';
import { userConfirms } from '@/platform/userConfirms';
import type { ScreenRoute } from '@/screens/routes';
import { useFormHeader } from '../../kit/useFormHeader';
import { MasterFieldInput } from './MasterFieldInput';
import { findFault, formToPayload, initialValues, recordToForm } from './masterForm';

/**
 * An unknown masterType ends here, before a query is made or a form is built. The masterId alone
 * decides between editing and adding.
 */
export function InventoryMasterFormScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { masterType, masterId } = useRoute<ScreenRoute<'InventoryMasterForm'>>().params;
  const kind = getMasterConfig(masterType);
  if (!kind) return <AccessDeniedAdmin navigation={navigation} title={t.mastersAccessTitle} />;
  return masterId ? <Known kind={kind} id={masterId} /> : <MasterForm kind={kind} />;
}

/**
 * Tests for data and not for the state of the load, so a form stays mounted during a refetch while
 * data is there. The key gives another id a fresh form; without it the texts of the earlier record
 * would stay.
 */
function Known({ kind, id }: { kind: InventoryMasterConfig; id: string }) {
  const master = useMaster(kind.type, id);
  if (!master.data) return <NotYet kind={kind} load={master} />;
  return <MasterForm key={id} kind={kind} record={master.data} />;
}

/**
 * Keeps the header in place with its action disabled, so nothing can be saved before there is a
 * form. Loaded has nothing to draw from the data, since Known swaps in the form by itself.
 */
function NotYet({ kind, load }: { kind: InventoryMasterConfig; load: ReturnType<typeof useMaster> }) {
  const { t } = useTranslation();
  useFormHeader(t[kind.titleKey], { disabled: true });
  return (
    <Loaded load={load} loading={t.mastersLoading} scene="empty-inventory">
      {() => null}
    </Loaded>
  );
}

interface Props {
  kind: InventoryMasterConfig;
  /** Missing for a new one. */
  record?: InventoryMasterRecord;
}

function MasterForm({ kind: { type, titleKey, fields }, record: newest }: Props) {
  // Compare with what the form began with: the query may bring a colleague's changes meanwhile.
  const [record] = useState(newest);
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  // The starting texts come from the kept record, so later query results do not overwrite what the
  // user is typing.
  const { form, change, changed } = useForm(() =>
    record ? recordToForm(record, fields) : initialValues(fields),
  );
  const onDone = () => navigation.goBack();

  // The tap check comes first, so a second tap neither repeats an alert nor starts another write.
  const save = async () => {
    if (isSecondTap()) return;
    // Checks the whole form, not only the changed fields: an old record that lacks a required
    // value cannot be saved until it is filled in.
    const fault = findFault(form, fields);
    if (fault) {
      const label = t[fault.field.labelKey];
      const text = fault.kind === 'missing' ? t.mastersRequiredField : t.mastersNumberRequired;
      return dialogs.alert(t.menuAlertTitle, formatMsg(text, { field: label }));
    }
    const texts = { title: t.menuAlertTitle, failed: t.mastersSaveFailed, done: t.mastersSaved, onDone };
    // A new record leaves blank texts out, as there is no old value to clear: { name: 'GST',
    // cgstPercent: '' } is sent as { name: 'GST' }. A switch that is off stays in, since its text
    // is 'false'.
    if (!record) {
      const filled = Object.entries(form).filter(([, text]) => text.trim());
      const body = formToPayload(Object.fromEntries(filled), fields);
      return write({ ...texts, body, send: (_, key) => inventoryMastersAPI.create(type, body, key) });
    }
    // Here an emptied text stays in the body as '', which is how a value gets cleared. With no
    // changes the screen closes without a request.
    const body = formToPayload(changed, fields);
    if (Object.keys(body).length === 0) return onDone();
    // The record given to update is the one the form began with, not the newest from the query.
    return write({
      ...texts,
      body,
      // Only what was changed: a colleague may have set the rest meanwhile.
      send: (_, key) => inventoryMastersAPI.update(type, record._id, body, key, record),
    });
  };
  useFormHeader(record ? t[titleKey] : t.mastersAddNew, { loading: busy, onPress: () => void save() });

  // Takes the record as a parameter because the outer one may be undefined; the button exists only
  // for an active record. Nothing is sent unless the user confirms.
  const deactivate = async ({ _id }: InventoryMasterRecord) => {
    const answers = { cancel: t.cancel, destructive: t.mastersDeactivateAction };
    if (!(await userConfirms(t.mastersDeactivateTitle, t.mastersDeactivateBody, answers))) return;
    await write({
      body: { deactivate: _id },
      // Ignores the body it is handed and takes the id from the closure; only the key comes from
      // useWrite.
      send: (_, key) => inventoryMastersAPI.deactivate(type, _id, key),
      title: t.menuAlertTitle,
      failed: t.mastersDeactivateFailed,
      done: t.mastersDeactivated,
      onDone,
    });
  };
  return (
    <Page>
      {fields.map((field) => (
        <MasterFieldInput
          key={field.key}
          field={field}
          value={form[field.key] ?? ''}
          onChange={(text) => change({ [field.key]: text })}
        />
      ))}
      {record?.isActive && (
        <Button
          variant="destructive"
          label={t.mastersDeactivateAction}
          disabled={busy}
          onPress={() => void deactivate(record)}
        />
      )}
    </Page>
  );
}
