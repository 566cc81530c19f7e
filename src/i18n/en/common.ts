/** Texts of the shared components. */
export const commonEn = {
  loadFailed: 'Could not load this',
  loadOffline: 'Network unavailable. Check your connection and try again.',
  refreshFailed: 'Could not refresh. You see what was loaded before.',
  lastKnownAsOf: 'No connection. As of {time}',
  writeQueued: 'You are offline. Changes will sync when connected.',
  writeQueuedFault: 'The server has a fault. This is kept here and sent again by itself.',
  writeQueuedSignOut: 'Your last change is kept here. It is sent when you sign in again.',
  leaveQuestion: 'Leave without saving?',
  leaveConfirm: 'Leave',
  pageNotSaved: '{page}: not saved',
};
