/*
 * Caches the replies of `inventoryMastersAPI` under keys that start with `MASTERS`. React Query
 * matches keys by prefix, so invalidating `MASTERS` reaches the dashboard, lists, records,
 * searches and library together, and a longer prefix reaches one branch. Two of the hooks join a
 * pair of queries and hand out `data` once both replies are there. The searches send nothing until
 * `isAsked` accepts the text.
 */
import { queryOptions, useQuery } from '@tanstack/react-query';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { shareById } from '@/utils/shareById';
import { useRawMaterials } from '../materials';
import { computeHubStats } from '../stockHealth';
import { inventoryMastersAPI } from './api';

export const MASTERS = ['inventory', 'masters'] as const;
/**
 * The type stands where 'dashboard', 'hsn' and 'library' stand in other keys, so a type with one
 * of these names would share their branch.
 */
const mastersKey = (type: string) => [...MASTERS, type] as const;
/**
 * `useLibrarySearch` puts the text behind this key, so invalidating it reaches the searches for
 * all texts.
 */
export const FOUND_IN_LIBRARY = [...MASTERS, 'library', 'search'] as const;
export const UNLINKED = [...MASTERS, 'library', 'unlinked'] as const;

const dashboardQuery = queryOptions({
  queryKey: [...MASTERS, 'dashboard'],
  queryFn: inventoryMastersAPI.dashboard,
  staleTime: 30_000,
});

/** The counts come from the server. The value of the stock is calculated here, so that it is the same on all screens. */
export function useMastersDashboard() {
  const counts = useQuery(dashboardQuery);
  const materials = useRawMaterials();
  // An error of either query counts, and `refetch` repeats both. The raw materials have a key of
  // their own, which invalidating `MASTERS` doesn't touch.
  return {
    data: counts.data && materials.data && { ...counts.data, stock: computeHubStats(materials.data) },
    isError: counts.isError || materials.isError,
    refetch: () => Promise.all([counts.refetch(), materials.refetch()]),
  };
}

export const useMasterList = (type: string) =>
  useQuery({
    queryKey: mastersKey(type),
    queryFn: () => inventoryMastersAPI.list(type),
    structuralSharing: shareById,
    staleTime: 60_000,
  });

/**
 * Its key extends that of the list, so invalidating the list by prefix also reaches the single
 * records of that type.
 */
export const useMaster = (type: string, id: string) =>
  useFreshQuery({
    queryKey: [...mastersKey(type), id],
    queryFn: () => inventoryMastersAPI.get(type, id),
  });

/** Searches begin with the second letter. */
const isAsked = (text: string) => text.length >= 2;

export const useHsnMasterSearch = (text: string) =>
  useQuery({
    queryKey: [...MASTERS, 'hsn', text],
    queryFn: () => inventoryMastersAPI.hsnCodes(text),
    enabled: isAsked(text),
    staleTime: 120_000,
  });

/** "Oil" is in many names: among 20 answers the oil itself might be missing. */
const MOST_FOUND = 100;

export const useLibrarySearch = (text: string) =>
  useQuery({
    queryKey: [...FOUND_IN_LIBRARY, text],
    queryFn: () => inventoryMastersAPI.searchLibrary(text, MOST_FOUND),
    enabled: isAsked(text),
    staleTime: 30_000,
  });

const statusQuery = queryOptions({
  queryKey: [...MASTERS, 'library', 'status'],
  queryFn: inventoryMastersAPI.libraryStatus,
  staleTime: 30_000,
});

/**
 * Presets stay fresh for five minutes, the status for 30 seconds: opening the library again after
 * one minute reads the status anew, but not the presets.
 */
const presetsQuery = queryOptions({
  queryKey: [...MASTERS, 'library', 'presets'],
  queryFn: inventoryMastersAPI.libraryPresets,
  staleTime: 300_000,
});

export function useMasterLibrary() {
  const status = useQuery(statusQuery);
  const presets = useQuery(presetsQuery);
  return {
    data: status.data && presets.data && { status: status.data, presets: presets.data },
    isError: status.isError || presets.isError,
    refetch: () => Promise.all([status.refetch(), presets.refetch()]),
  };
}

export const useMasterLibraryPreview = (businessType: string) =>
  useQuery({
    queryKey: [...MASTERS, 'library', 'preview', businessType],
    queryFn: () => inventoryMastersAPI.libraryPreview(businessType),
    staleTime: 60_000,
  });

/** All at once: ingredients without a match are never linked, and would block the first page for good. */
export const useUnlinkedLibraryIngredients = () =>
  useQuery({
    queryKey: UNLINKED,
    queryFn: () => inventoryMastersAPI.unlinkedIngredients(2000),
    staleTime: 15_000,
  });
