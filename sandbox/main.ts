import { parseArgs } from 'node:util';
import { startSandbox } from './index';

/** Runs the sandbox alone, for an app on a phone or a script: `npx tsx sandbox/main.ts --host 0.0.0.0`. */
const { values } = parseArgs({
  options: {
    port: { type: 'string', default: '8090' },
    host: { type: 'string', default: '127.0.0.1' },
    site: { type: 'string' },
  },
});

startSandbox({ port: Number(values.port), host: values.host, publicSite: values.site }).then(
  ({ url }) => console.log(`The sandbox listens on ${url}`),
  (error) => {
    console.error(error.message);
    process.exit(1);
  },
);
