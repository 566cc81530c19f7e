import { type InfiniteData, infiniteQueryOptions, useInfiniteQuery } from '@tanstack/react-query';
import type { PagedReply } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { rawMaterialAPI } from './api';
import type { MovementKind, StockTransaction } from './readMovement';

type Page = PagedReply<StockTransaction>;

/** A new movement pushes others to the next page, so one may come twice. */
function movementsOf({ pages }: InfiniteData<Page, number>): StockTransaction[] {
  const byId = new Map(pages.flatMap(({ items }) => items.map((movement) => [movement._id, movement])));
  return [...byId.values()];
}

const movementsQuery = (key: unknown[], readPage: (page: number) => Promise<Page>) =>
  infiniteQueryOptions({
    queryKey: ['stock-transactions', ...key],
    queryFn: ({ pageParam }) => readPage(pageParam),
    select: movementsOf,
    structuralSharing: shareById,
    initialPageParam: 1,
    getNextPageParam: ({ page, pages }: Page) => (page < pages ? page + 1 : undefined),
    staleTime: 15_000,
  });

/** The newest first. Call `readMovementsFromTheTop` when its screen opens. */
export const useAllMovements = (kind: MovementKind | 'ALL') =>
  useInfiniteQuery({
    ...movementsQuery(['all', kind], (page) =>
      rawMaterialAPI.getAllStockTransactions({ page, type: kind === 'ALL' ? undefined : kind }),
    ),
    refetchOnMount: false,
  });

export const useMaterialMovements = (id: string) =>
  useInfiniteQuery(movementsQuery(['material', id], (page) => rawMaterialAPI.getStockTransactions(id, page)));
