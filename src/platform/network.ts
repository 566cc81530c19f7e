/*
 * Reads and watches the network through NetInfo, handing out states of one reduced shape with a
 * copy of the details.
 */
import NetInfo, { type NetInfoState } from '@react-native-community/netinfo';
import type { Network, NetworkState } from './types';

const toNetworkState = ({ isConnected, isInternetReachable, type, details }: NetInfoState): NetworkState => ({
  isConnected,
  isInternetReachable,
  type,
  details: details ? { ...details } : null,
});

export const network: Network = {
  // Keeps NetInfo from sending reachability requests of its own.
  configure: () => NetInfo.configure({ reachabilityShouldRun: () => false }),
  read: async () => toNetworkState(await NetInfo.fetch()),
  subscribe: (listener) => NetInfo.addEventListener((state) => listener(toNetworkState(state))),
};
