import { changeRecord } from '@/server/cache/overlay';
import { defineWrites, type MeantChange } from '@/server/offline/writeKinds';
import { textOf } from '@/utils/serverValues';
import { readMaterial } from './readMaterial';
import { refreshStock } from './refreshStock';
import type { RawMaterial } from './types';

function showAdjustment(answer: unknown, { params: { id = '' }, body }: MeantChange): unknown {
  const quantity = Number(body.quantity) || 0;
  const change = body.type === 'reduce' ? -quantity : quantity;
  return changeRecord<RawMaterial>(answer, id, (material) => {
    const { currentStock = 0 } = material;
    // The server takes no more than there is.
    return { ...material, currentStock: Math.max(0, Number((currentStock + change).toFixed(6))) };
  });
}

const shown = { shownIn: ['raw-materials'], refresh: refreshStock };

defineWrites(
  { route: 'POST /raw-materials', refresh: refreshStock },
  { route: 'PUT /raw-materials/:id', ...shown, read: readMaterial },
  { route: 'DELETE /raw-materials/:id', ...shown },
  {
    route: 'POST /raw-materials/:id/adjust-stock',
    ...shown,
    show: showAdjustment,
    words: ({ body: { type, quantity, reason } }) =>
      [`${type === 'reduce' ? '−' : '+'}${quantity}`, textOf(reason)].filter(Boolean).join(' · '),
  },
);
