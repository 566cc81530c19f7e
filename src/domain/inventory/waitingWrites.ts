import { parseRequestBody } from '@/server/http/requestIds';
import { listWaitingMutations } from '@/server/offline/mutationStore';
import { readMaterial } from './readMaterial';
import type { RawMaterial } from './types';

/* Changes of ingredients that wait on this device for the network. They count as done. */

export interface WaitingWrite {
  /** Of the waiting request. */
  id: string;
  materialId: string;
  /** How much the stock changes. */
  change?: number;
  /** What is set. */
  members?: Partial<RawMaterial>;
  isDeleted?: boolean;
}

/** Also those of a colleague, who alone may send them: whoever comes next would book the same delivery again. */
export async function readWaitingWrites(): Promise<WaitingWrite[]> {
  const writes = await listWaitingMutations().catch(() => []);
  return writes.flatMap(({ id, url, method, data }): WaitingWrite | [] => {
    const [, path = '', action] = url.match(/^\/raw-materials\/([^/?]+)(\/adjust-stock)?$/) ?? [];
    if (!path) return [];
    const write = { id, materialId: decodeURIComponent(path) };
    const body = parseRequestBody(data) ?? {};
    if (action) {
      const quantity = Number(body.quantity) || 0;
      return { ...write, change: body.type === 'reduce' ? -quantity : quantity };
    }
    if (/^delete$/i.test(method)) return { ...write, isDeleted: true };
    const read = readMaterial(body);
    const names = Object.keys(body).filter((name): name is keyof RawMaterial => name in read);
    return { ...write, members: Object.fromEntries(names.map((name) => [name, read[name]])) };
  });
}

/** The ingredients as they will be once the server has all that waits. What stays as it is stays the same object. */
export function withWaitingWrites(
  materials: readonly RawMaterial[],
  writes: readonly WaitingWrite[],
): readonly RawMaterial[] {
  if (writes.length === 0) return materials;
  const byId = new Map<string, RawMaterial | null>(materials.map((material) => [material._id, material]));
  for (const { materialId, change = 0, members, isDeleted } of writes) {
    const material = byId.get(materialId);
    if (!material) continue;
    const { currentStock = 0 } = material;
    // The server takes no more than there is.
    const stock = change ? { currentStock: Math.max(0, Number((currentStock + change).toFixed(6))) } : {};
    byId.set(materialId, isDeleted ? null : { ...material, ...members, ...stock });
  }
  return [...byId.values()].filter((material) => material !== null);
}
