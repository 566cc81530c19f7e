import { queryOptions, useQuery } from '@tanstack/react-query';
import { shareById } from '@/utils/shareById';
import { useRawMaterials } from '../materials';
import { computeHubStats } from '../stockHealth';
import { inventoryMastersAPI } from './api';

export const MASTERS = ['inventory', 'masters'] as const;
export const mastersKey = (type: string) => [...MASTERS, type] as const;
export const FOUND_IN_LIBRARY = [...MASTERS, 'library', 'search'] as const;
export const UNLINKED = [...MASTERS, 'library', 'unlinked'] as const;

const dashboardQuery = queryOptions({
  queryKey: [...MASTERS, 'dashboard'],
  queryFn: inventoryMastersAPI.dashboard,
  staleTime: 30_000,
});

/** How many records there are of each kind, and the stock as the ingredients' own screen has it, to the last rupee. */
export function useMastersDashboard() {
  const counts = useQuery(dashboardQuery);
  const materials = useRawMaterials();
  return {
    data: counts.data && materials.data && { ...counts.data, stock: computeHubStats(materials.data) },
    isError: counts.isError || materials.isError,
    refetch: () => Promise.all([counts.refetch(), materials.refetch()]),
  };
}

/** The active records of a kind. */
export const useMasterList = (type: string) =>
  useQuery({
    queryKey: mastersKey(type),
    queryFn: () => inventoryMastersAPI.list(type),
    structuralSharing: shareById,
    staleTime: 60_000,
  });

/** As the server has it now, for a form. */
export const useMaster = (type: string, id: string) =>
  useQuery({
    queryKey: [...mastersKey(type), id],
    queryFn: () => inventoryMastersAPI.get(type, id),
    gcTime: 0,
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

/** "Oil" is in the names of many: with 20 answers it might not be among them itself. */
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

const presetsQuery = queryOptions({
  queryKey: [...MASTERS, 'library', 'presets'],
  queryFn: inventoryMastersAPI.libraryPresets,
  staleTime: 300_000,
});

/** What is installed, and for which kinds of business it can be. */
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

/** All of them: those without a match stay, and would fill a shorter list for good. */
export const useUnlinkedLibraryIngredients = () =>
  useQuery({
    queryKey: UNLINKED,
    queryFn: () => inventoryMastersAPI.unlinkedIngredients(2000),
    staleTime: 15_000,
  });
