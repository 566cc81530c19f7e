import { changeRecord } from '@/server/cache/overlay';
import { refetchLists } from '@/server/cache/refetchLists';
import { defineWrites, type MeantChange } from '@/server/offline/writeKinds';
import { listOf, textOf } from '@/utils/serverValues';
import { readCustomer } from './readCustomer';
import { withTag } from './tags';
import type { CrmCustomer, CrmCustomerRow, CrmNote } from './types';

/** Notes and tags are on a customer's own page alone. */
const onPage = (answer: unknown, id: string | undefined, change: (customer: CrmCustomer) => CrmCustomer) =>
  changeRecord<CrmCustomer | CrmCustomerRow>(answer, id ?? '', (customer) =>
    'notes' in customer ? change(customer) : customer,
  );

function showNote(answer: unknown, { id, params, body, userName, enqueuedAt }: MeantChange): unknown {
  const createdAt = new Date(enqueuedAt).toISOString();
  const note: CrmNote = { _id: id, text: textOf(body.text), createdByName: userName ?? '', createdAt };
  return onPage(answer, params.id, (customer) => ({ ...customer, notes: [note, ...customer.notes] }));
}

const showTags = (
  answer: unknown,
  id: string | undefined,
  tags: readonly unknown[],
  isOn: boolean,
): unknown =>
  onPage(answer, id, (customer) => {
    const next = tags.map(textOf).reduce((all, tag) => withTag(all, tag, isOn), customer.tags);
    return next === customer.tags ? customer : { ...customer, tags: next };
  });

const shownIn = ['crm'];

defineWrites(
  { route: 'POST /crm/customer', shownIn },
  { route: 'PUT /crm/customer/:id', shownIn, read: readCustomer },
  {
    route: 'DELETE /crm/customer/:id',
    shownIn,
    // Not the customer's own page: it is still open for a moment, and the server doesn't know him any more.
    refresh: () => refetchLists(['crm', 'dashboard'], ['crm', 'customers']),
  },
  { route: 'POST /crm/customer/:id/notes', shownIn, show: showNote },
  {
    route: 'POST /crm/customer/:id/tags',
    shownIn,
    show: (answer, { params, body }) => showTags(answer, params.id, listOf(body.tags), true),
  },
  {
    route: 'DELETE /crm/customer/:id/tags/:tag',
    shownIn,
    show: (answer, { params }) => showTags(answer, params.id, [params.tag], false),
  },
  { route: 'POST /crm/customers/merge', shownIn },
);
