/*
 * Reads the crew through React Query, one hook for each kind of data. Every key starts with
 * `CREW`, so that one prefix reaches all of it after a write. Data of a single account has its id
 * second, which lets `[CREW, id]` match that account alone.
 */
import { useQuery } from '@tanstack/react-query';
import { useFreshQuery } from '@/server/cache/useFreshQuery';
import { crewApi } from './api';
import type { CrewFilter, CrewMember } from './types';

/** The key under which the cache keeps everything about the crew. */
export const CREW = 'crew-management';

/**
 * 'active' and 'inactive' ask about the account, 'online' and 'offline' about its device. The
 * `Record` type makes the compiler demand an entry for each new filter.
 */
const STATES: Record<CrewFilter, Parameters<typeof crewApi.list>[0]> = {
  all: {},
  active: { status: 'active' },
  inactive: { status: 'inactive' },
  online: { deviceStatus: 'online' },
  offline: { deviceStatus: 'offline' },
};

export function useCrewList(filter: CrewFilter, search: string) {
  const text = search.trim();
  return useQuery({
    queryKey: [CREW, 'list', filter, search],
    // Spreading '' adds nothing, so a blank search sends no `search` at all; ' asha ' is sent as
    // 'asha'.
    queryFn: () => crewApi.list({ ...(text && { search: text }), ...STATES[filter] }),
    staleTime: 20_000,
  });
}

/**
 * Stays fresh for ten minutes.
 */
export const useCrewPermissions = () =>
  useQuery({ queryKey: [CREW, 'permissions'], queryFn: crewApi.permissions, staleTime: 600_000 });

/** The account as it is now; until the server has answered, as the list knows it. */
export const useCrewMember = (known: CrewMember) =>
  useQuery({
    queryKey: [CREW, known._id, 'member'],
    // `placeholderData` is shown but not stored in the cache, so the known account never passes
    // for an answer of the server.
    queryFn: () => crewApi.get(known._id),
    placeholderData: known,
    staleTime: 0,
  });

/** For a form. */
export const useFreshCrewMember = (id: string) =>
  useFreshQuery({ queryKey: [CREW, id, 'form'], queryFn: () => crewApi.get(id), staleTime: 0 });

export const useCrewDevices = (id: string) =>
  useQuery({ queryKey: [CREW, id, 'devices'], queryFn: () => crewApi.devices(id) });

export const useCrewPerformance = (id: string) =>
  useQuery({ queryKey: [CREW, id, 'performance'], queryFn: () => crewApi.performance(id) });
