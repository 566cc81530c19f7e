// The server of one journey, in a process of its own. It ends with the process that started it.
import { startSandbox } from '@sandbox/index';

process.on('disconnect', () => process.exit());

process.once('message', (staticDir: string) => {
  startSandbox({ staticDir }).then(
    ({ url }) => process.send?.({ url }),
    (error) => {
      console.error(error);
      process.exit(1);
    },
  );
});
