import type { Ref } from 'react';
import type { BuildSettings } from '../../buildSettings';

/*
 * One interface for each module of the device layer. The Android file, the browser file and the test double of a module
 * are all typed with it, so that they cannot drift apart. An operation that rejects passes its failure to the caller
 * unless its comment says otherwise.
 */

/** Ends a subscription. Calling it twice does no harm. */
export type Stop = () => void;

// ---------------------------------------------------------------------------------------------- data and identity

/** Texts kept under a key. About 2 MB is the most that one value can hold and still be read back: no pictures. */
export interface Storage {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, text: string): Promise<void>;
  /** All or, when it rejects, none. */
  multiSet(texts: readonly (readonly [key: string, text: string])[]): Promise<void>;
  removeItem(key: string): Promise<void>;
  getAllKeys(): Promise<string[]>;
  multiRemove(keys: readonly string[]): Promise<void>;
}

/** Secrets, readable from the device's first unlock after a restart. Keys hold letters, digits, ".", "-" and "_". */
export interface SecureStore {
  get(key: string): Promise<string | null>;
  set(key: string, text: string): Promise<void>;
  remove(key: string): Promise<void>;
}

export interface Ids {
  /** A random UUID. Never fails. */
  uuid(): string;
  randomBytes(count: number): Uint8Array;
  /** 64 lower-case hexadecimal digits over the text's UTF-8 bytes. */
  sha256Hex(text: string): Promise<string>;
  sha256File(uri: string): Promise<string>;
  base64Encode(bytes: Uint8Array): string;
  base64Decode(text: string): Uint8Array;
}

export interface DownloadOptions {
  /** `expected` is 0 when the server doesn't tell the size. */
  onProgress?: (written: number, expected: number) => void;
}

export interface Download {
  /** The uri of the finished file. Stays pending while the download is paused. */
  result: Promise<string>;
  pause(): Promise<void>;
  resume(): Promise<void>;
}

export interface Files {
  /** Ends with "/"; null when the device offers none. */
  readonly cacheDir: string | null;
  /** The folder of files that other apps are to read. Ends with "/". */
  sharedDir(): string;
  clearSharedDir(): Promise<void>;
  info(uri: string): Promise<{ exists: boolean; size: number }>;
  copy(from: string, to: string): Promise<void>;
  readBytes(uri: string): Promise<Uint8Array<ArrayBuffer>>;
  readBase64(uri: string): Promise<string>;
  writeBase64(uri: string, text: string): Promise<void>;
  writeText(uri: string, text: string): Promise<void>;
  /** A missing file is no error. */
  remove(uri: string): Promise<void>;
  download(url: string, uri: string, options?: DownloadOptions): Download;
}

export interface FormFilePart {
  uri: string;
  type: string;
  name: string;
}

export interface FormFile {
  /** Adds a file to a multipart form, in the way that the platform's HTTP stack sends it. */
  appendFile(form: FormData, field: string, file: FormFilePart): Promise<void>;
}

// ------------------------------------------------------------------------------------------- state of app and network

export interface NetworkState {
  /** Only false means offline; null is "not known" and counts as online. */
  isConnected: boolean | null;
  isInternetReachable: boolean | null;
  type: string;
  details: Record<string, unknown> | null;
}

export interface Network {
  /** Call once before the first read: switches off the library's own probing of the internet. */
  configure(): void;
  read(): Promise<NetworkState>;
  /** Tells the present state at once, then every change. */
  subscribe(listener: (state: NetworkState) => void): Stop;
}

export type AppStateName = 'active' | 'inactive' | 'background';

export interface AppStateModule {
  current(): AppStateName;
  subscribe(listener: (state: AppStateName) => void): Stop;
}

export interface QrNotificationAction {
  action: 'view_order' | 'print_now';
  orderId: string;
  printJobId: string;
  kotPayload: string;
  tableName: string;
}

/** The events that parts of the app send each other through the device layer, with their payloads. */
export interface DeviceEvents {
  'tavolex-offline-mutation-queue-changed': undefined;
  TavolPrinterQueueStatus: { busy: boolean; outstanding: number };
  bt_printer_reconnected: { address: string } | undefined;
  TavolQrNotificationAction: QrNotificationAction;
}

export interface Events {
  /** A listener that throws disturbs neither the sender nor the other listeners. */
  emit<Name extends keyof DeviceEvents>(
    name: Name,
    ...payload: undefined extends DeviceEvents[Name] ? [DeviceEvents[Name]?] : [DeviceEvents[Name]]
  ): void;
  on<Name extends keyof DeviceEvents>(
    name: Name,
    listener: (payload: DeviceEvents[Name]) => void,
  ): { remove(): void };
  /** Whether anybody listens. If nobody does, the sender can handle the event in another way. */
  hasListeners(name: keyof DeviceEvents): boolean;
}

export interface Scheduled {
  cancel(): void;
}

export interface Schedule {
  /** Runs when the app has nothing more urgent to do, after 500 ms at the latest. */
  afterInteractions(work: () => void): Scheduled;
  nextFrame(work: () => void): Scheduled;
}

export interface AppearanceModule {
  /** "light" also when the device has no preference. */
  systemScheme(): 'light' | 'dark';
  forceLight(): void;
}

export interface ScreenLight {
  /** Keeps the device from going dark by itself while the app is in front. */
  keepOn(): Stop;
}

/** No operation fails. */
export interface Splash {
  keep(): void;
  setFade(durationMs: number): void;
  hide(): void;
}

/** The build settings, without those that only the build itself reads. */
export type AppSettings = Omit<BuildSettings, 'pushServicesFile'>;

export interface AppInfo extends AppSettings {
  /** Of the installed package; null where the platform has none. */
  readonly nativeVersion: string | null;
  readonly nativeBuild: string | null;
  readonly packageName: string | null;
  /** Android's API level; 0 when unknown. */
  readonly apiLevel: number;
  readonly isDevice: boolean;
  readonly deviceName: string | null;
}

export interface CrashSettings {
  /** Without a key nothing is ever sent. */
  key: string;
  environment: string;
  release: string;
  tracesSampleRate: number;
  enableAutoSessionTracking: boolean;
  enableNativeFramesTracking: boolean;
}

export type CrashContext = Record<string, unknown>;

export interface CrashMessageOptions {
  level: 'info' | 'warning' | 'error';
  tags?: Record<string, string>;
  /** Named blocks of details, such as {pos: {…}}. */
  contexts?: Record<string, CrashContext>;
}

export interface Crash {
  start(settings: CrashSettings): void;
  enabled(): boolean;
  exception(error: unknown, context?: CrashContext): void;
  message(text: string, options: CrashMessageOptions): void;
}

// ------------------------------------------------------------------------------------------------------- feedback

/** No operation fails or waits. */
export interface Haptics {
  impact(strength: 'light' | 'medium' | 'heavy'): void;
  notify(kind: 'success' | 'warning' | 'error'): void;
  selection(): void;
  /** Plays the pattern once: wait, on, off, on … in milliseconds. */
  vibrate(patternMs: readonly number[]): void;
}

export interface SpeechOptions {
  language: 'hi-IN' | 'en-US';
  rate?: number;
  pitch?: number;
  /** 0 to 1. */
  volume?: number;
}

/** No operation fails or waits. */
export interface Speech {
  speak(text: string, options: SpeechOptions): void;
  stop(): void;
}

export interface Sound {
  /** The chime of a new order. Never fails. */
  playChime(): void;
}

// ---------------------------------------------------------------------------------------- dialogs, links, sharing

export interface DialogButton {
  text: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface PromptOptions {
  title: string;
  message?: string;
  /** The text to begin with. */
  value?: string;
  placeholder?: string;
  confirm?: string;
  cancel?: string;
}

/**
 * Dialogs come one after another, drawn by `DialogHost`. Neither Back nor a tap outside closes one, unless "OK" is its
 * only button.
 */
export interface Dialogs {
  /** Resolves when the user has answered. Without buttons it has one, "OK". */
  alert(title: string, message?: string, buttons?: readonly DialogButton[]): Promise<void>;
  /** The position of the button that was tapped; of the "cancel" one, else -1, when the session ended meanwhile. */
  choose(title: string, message: string, buttons: readonly DialogButton[]): Promise<number>;
  /** The text as typed, or null when cancelled. */
  prompt(options: PromptOptions): Promise<string | null>;
}

export interface Back {
  /** The latest listener is asked first; one that answers true has handled it. */
  onBack(listener: () => boolean): Stop;
}

export interface Links {
  /** False also when the question fails. */
  canOpen(url: string): Promise<boolean>;
  open(url: string): Promise<void>;
  openAppSettings(): Promise<void>;
}

export interface ShareText {
  title?: string;
  message: string;
  url?: string;
}

export interface ShareFileOptions {
  mimeType: string;
  dialogTitle?: string;
  UTI?: string;
}

export interface Share {
  text(content: ShareText): Promise<'shared' | 'dismissed'>;
  fileAvailable(): Promise<boolean>;
  file(uri: string, options: ShareFileOptions): Promise<void>;
}

export interface Pdf {
  /** The uri of the new file. */
  fromHtml(html: string): Promise<string>;
}

export interface Clipboard {
  setText(text: string): Promise<void>;
}

export interface Qr {
  /** PNG data without a data-URL header, with the quiet zone that scanners need. */
  qrPngBase64(text: string, sizePx: number): string;
}

export interface QrViewProps {
  text: string;
  size: number;
}

// ------------------------------------------------------------- permissions, pictures, place, unlocking, push messages

export type PermissionName =
  | 'BLUETOOTH_SCAN'
  | 'BLUETOOTH_CONNECT'
  | 'ACCESS_FINE_LOCATION'
  | 'ACCESS_COARSE_LOCATION'
  | 'POST_NOTIFICATIONS';

export type PermissionAnswer = 'granted' | 'denied' | 'never_ask_again';

/** No operation fails: a failed check is "not held", a failed request "denied". */
export interface Permissions {
  check(name: PermissionName): Promise<boolean>;
  request<Name extends PermissionName>(names: readonly Name[]): Promise<Record<Name, PermissionAnswer>>;
}

export interface PickedImage {
  cancelled: false;
  uri: string;
  mimeType: string | null;
  fileName: string | null;
  width: number | null;
  height: number | null;
}

export interface CropArea {
  originX: number;
  originY: number;
  width: number;
  height: number;
}

/** Qualities are 0 to 1; the results of `crop` and `resize` are JPEG files. */
export interface Photos {
  requestLibrary(): Promise<boolean>;
  pickImage(options: { quality: number }): Promise<PickedImage | { cancelled: true }>;
  imageSize(uri: string): Promise<{ width: number; height: number }>;
  crop(uri: string, area: CropArea, quality: number): Promise<string>;
  /** The height follows the picture's proportions. */
  resize(uri: string, width: number, quality: number): Promise<string>;
}

export interface GeoPoint {
  latitude: number;
  longitude: number;
}

export interface LocationModule {
  requestForeground(): Promise<boolean>;
  current(accuracy: 'balanced' | 'high'): Promise<GeoPoint>;
}

/** A photo that covers its parent, and is not there until it has loaded. */
export interface PictureProps {
  uri: string;
  opacity?: number;
}

export interface MapPaneProps {
  /** The centre at first. */
  initial: GeoPoint;
  marker?: GeoPoint | null;
  /** The map can be used. */
  onReady?: () => void;
  onTap?: (point: GeoPoint) => void;
  /** The marker was dragged and let go here. */
  onDrag?: (point: GeoPoint) => void;
  ref?: Ref<MapPaneHandle>;
}

export interface MapPaneHandle {
  moveTo(point: GeoPoint): void;
}

export type BiometricKind = 'face' | 'fingerprint' | 'iris';

/** No operation fails: a failure is "no". */
export interface Biometrics {
  hasHardware(): Promise<boolean>;
  isEnrolled(): Promise<boolean>;
  kinds(): Promise<BiometricKind[]>;
  /** The device's own screen lock serves as a fallback. */
  prompt(options: { message: string; cancelLabel: string }): Promise<boolean>;
}

export interface PushMessage {
  data: Record<string, string>;
}

export interface PushIdentifiers {
  project: string;
  app: string;
  sender: string;
}

/** What the background print worker takes from the push task before anyone else. */
export interface PushWorker {
  onMessage(message: PushMessage): Promise<void>;
  /** A notification of the app, or a button on it, was tapped while the app was away. */
  onNotificationResponse(response: unknown): Promise<void>;
}

export interface Push {
  /** False in a build without a push service. */
  available(): boolean;
  /** "granted", or whatever else the platform answered. */
  requestPermission(): Promise<string>;
  /** May be empty. */
  getToken(): Promise<string>;
  /** The service replaced the token that `getToken` gave. */
  onToken(listener: (token: string) => void): Stop;
  /** Messages that arrive while the app is in front. */
  onMessage(listener: (message: PushMessage) => void): Stop;
  /** Messages that arrive while it isn't. The system lets the app run until the promise settles. */
  setBackgroundMessageHandler(handler: (message: PushMessage) => Promise<void>): void;
  /** The print worker comes first in the background. */
  setWorker(worker: PushWorker): void;
  /** Null when the build has no push service. */
  readonly identifiers: PushIdentifiers | null;
}

export interface AppleAnswer {
  identityToken: string | null;
  authorizationCode: string | null;
  user: string;
  email: string | null;
  fullName: { givenName: string | null; familyName: string | null } | null;
}

export interface AppleSignIn {
  available(): Promise<boolean>;
  /** Asks for name and e-mail too. Rejects with the code "ERR_REQUEST_CANCELED" when the user changes their mind. */
  request(options: { nonce: string }): Promise<AppleAnswer>;
}

// ------------------------------------------------------------------------------- installer and phone verification

export interface Installer {
  /** False on a store build, which never installs packages by itself. */
  available(): boolean;
  /** Resolves when the user comes back from the system's installer. If the update is installed, the app ends instead. */
  installApk(fileUri: string): Promise<void>;
  canInstallPackages(): Promise<boolean>;
  /** Resolves when the user comes back. After the permission was given, many systems end the app instead. */
  openInstallPermissionSettings(): Promise<void>;
}

export interface PhoneUser {
  phoneNumber: string | null;
  getIdToken(forceRefresh: boolean): Promise<string>;
}

export interface PhoneConfirmation {
  confirm(code: string): Promise<{ user: PhoneUser } | null>;
}

/** Operations that the build doesn't have are missing. */
export interface PhoneDiagnostics {
  isLikelyEmulator?(): Promise<boolean>;
  getPlayServicesStatus?(): Promise<{ isAvailable: boolean; statusMessage: string }>;
  getShaRegistrationStatus?(): Promise<{ canUseInAppOtp: boolean; remediation?: string }>;
}

export interface PhoneAuth {
  readonly diagnostics: PhoneDiagnostics;
  signInWithPhone(phoneE164: string): Promise<PhoneConfirmation>;
  /** Both stay off outside the verification service's own tests. */
  setTestingSwitches(switches: { forceRecaptcha: boolean; appVerificationDisabled: boolean }): void;
}
