import { Linking } from 'react-native';
import bluetooth from 'react-native-bluetooth-classic';
import tcp from 'react-native-tcp-socket';
import { appState } from '@/platform/appState';
import { base64Encode } from '@/platform/base64';
import { events } from '@/platform/events';
import { parseTcpPrinterAddress } from '@/platform/printer/address';
import { BluetoothLinks } from './bluetoothLinks';
import { PRINTER_LIMITS } from './limits';
import { Reconnector } from './reconnector';
import { sendOverTcp, type TcpLibrary } from './tcp';
import type { PrinterDevice, Transport } from './types';

const reconnector: Reconnector = new Reconnector({
  reach: (address) => links.connect(address),
  isAppInFront: () => appState.current() === 'active',
  onFound: (address) => events.emit('bt_printer_reconnected', { address }),
});

const links = new BluetoothLinks(
  {
    // Receipt printers pair without a code or with "0000"; many refuse an encrypted link.
    connect: (address) => bluetooth.connectToDevice(address, { secureSocket: false }),
    disconnect: (address) => bluetooth.disconnectFromDevice(address),
    write: (address, bytes) => bluetooth.writeToDevice(address, base64Encode(bytes), 'base64'),
  },
  reconnector,
  PRINTER_LIMITS,
);

bluetooth.onDeviceDisconnected(({ device }) => links.linkLost(device.address));

type NativeDevice = Awaited<ReturnType<typeof bluetooth.getBondedDevices>>[number];

const toDevice = ({ name, address, id }: NativeDevice, bonded: boolean): PrinterDevice => ({
  name,
  address,
  id,
  bonded,
});

export const transport: Transport = {
  async bluetoothState() {
    const available = await bluetooth.isBluetoothAvailable();
    return { available, enabled: available && (await bluetooth.isBluetoothEnabled()) };
  },
  openBluetoothSettings: () => Linking.sendIntent('android.settings.BLUETOOTH_SETTINGS'),
  async pairedDevices() {
    return (await bluetooth.getBondedDevices()).map((device) => toDevice(device, true));
  },
  async nearbyDevices() {
    return (await bluetooth.startDiscovery()).map((device) => toDevice(device, device.bonded === true));
  },
  async connect(address) {
    const target = parseTcpPrinterAddress(address);
    if (!target) return links.connect(address);
    await sendOverTcp(tcp as TcpLibrary, target, new Uint8Array(), PRINTER_LIMITS);
  },
  disconnect: (address) => links.disconnect(address),
  async send(address, bytes) {
    const target = parseTcpPrinterAddress(address);
    if (!target) return links.send(address, bytes);
    await sendOverTcp(tcp as TcpLibrary, target, bytes, PRINTER_LIMITS);
  },
  openLinks: () => links.addresses(),
};
