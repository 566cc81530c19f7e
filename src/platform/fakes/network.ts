import { sandbox } from '../sandbox';
import type { Network, NetworkState } from '../types';

const ONLINE: NetworkState = { isConnected: true, isInternetReachable: true, type: 'wifi', details: null };

/** `sandbox.set('network.state', {isConnected: false})` cuts the network; fields left out are those of a good one. */
const present = (): NetworkState => ({
  ...ONLINE,
  ...sandbox.read<Partial<NetworkState>>('network.state', {}),
});

export const network: Network = {
  configure: () => sandbox.record('network.configure'),
  async read() {
    sandbox.record('network.read');
    return present();
  },
  subscribe(listener) {
    sandbox.record('network.subscribe');
    listener(present());
    return sandbox.watch('network.state', () => listener(present()));
  },
};
