/** In place of the library of the realtime connection in unit tests, where nobody answers: one that never connects. */
export const io = () => {
  const socket = {
    connected: false,
    on: () => socket,
    off: () => socket,
    emit: () => socket,
    connect: () => socket,
    disconnect: () => socket,
  };
  return socket;
};
