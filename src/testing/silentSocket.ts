/** A realtime connection over which nothing ever comes. */
export const silentSocket = (connected: boolean) => {
  const socket = {
    connected,
    on: () => socket,
    off: () => socket,
    emit: () => socket,
    connect: () => socket,
    disconnect: () => socket,
  };
  return socket;
};

/** Jest puts this file in place of the library, whose `io` would go on trying to connect after the last test. */
export const io = () => silentSocket(false);
