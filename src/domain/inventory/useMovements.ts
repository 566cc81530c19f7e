import { infiniteQueryOptions, useInfiniteQuery } from '@tanstack/react-query';
import { pageByPage } from '@/server/cache/pageByPage';
import type { PagedReply } from '@/utils/serverValues';
import { rawMaterialAPI } from './api';
import type { MovementKind, StockTransaction } from './readMovement';

const movementsQuery = (key: unknown[], readPage: (page: number) => Promise<PagedReply<StockTransaction>>) =>
  infiniteQueryOptions({
    ...pageByPage<StockTransaction>(),
    queryKey: ['stock-transactions', ...key],
    queryFn: ({ pageParam }) => readPage(pageParam),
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
