import { readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { type ConfigPlugin, withDangerousMod } from 'expo/config-plugins';

const SOURCES = 'android/src/main/java/com/asterinet/react/tcpsocket';

interface Change {
  file: string;
  from: string;
  to: string;
}

const CHANGES: Change[] = [
  {
    file: 'TcpSocketClient.java',
    from: 'Executors.newSingleThreadExecutor()',
    to: 'new java.util.concurrent.ThreadPoolExecutor(0, 1, 10L, java.util.concurrent.TimeUnit.SECONDS, new java.util.concurrent.LinkedBlockingQueue<Runnable>())',
  },
  { file: 'TcpSocketModule.java', from: 'N_THREADS = 2;', to: 'N_THREADS = 8;' },
];

/**
 * Mends the socket library's Android code in node_modules. As shipped, each connection leaves two threads behind for
 * good, and a day of receipts would end the app; and two printers that are off keep all others waiting.
 */
export const withTcpSocketThreads: ConfigPlugin = (config) =>
  withDangerousMod(config, [
    'android',
    (project) => {
      const library = path.dirname(require.resolve('react-native-tcp-socket/package.json'));
      for (const { file, from, to } of CHANGES) {
        const source = path.join(library, SOURCES, file);
        const text = readFileSync(source, 'utf8');
        if (text.includes(to)) continue;
        if (!text.includes(from))
          throw new Error(`react-native-tcp-socket has changed: look at ${file} again`);
        writeFileSync(source, text.replaceAll(from, to));
      }
      return project;
    },
  ]);
