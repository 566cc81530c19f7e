/*
 * Carries the app's HTTP requests, web sockets and printer connections over Node.js's real
 * network. Calls come in through three tables of functions, and what happens afterwards goes back
 * as events through `emit`, with the id that the caller gave. All three share `awaited`: whatever
 * raises it must lower it exactly once, however the connection ends, or the clock that depends on
 * it goes wrong.
 */
import { readFileSync } from 'node:fs';
import { createConnection, type Socket } from 'node:net';
import WebSocket from 'ws';

type Emit = (event: string, payload: unknown) => void;
/** Of a form: a text, or a file by its address. */
type Part = { fieldName: string } & ({ string: string } | { uri: string; type: string; name: string });
type RequestBody = { string?: string; base64?: string; formData?: Part[] } | null;

/**
 * A form wins over base64, and base64 over plain text. Without a body the result is undefined, so
 * `fetch` sends none.
 */
function contentOf(body: RequestBody): BodyInit | undefined {
  if (!body?.formData) return body?.base64 ? Buffer.from(body.base64, 'base64') : body?.string;
  const form = new FormData();
  for (const part of body.formData) {
    if ('string' in part) form.append(part.fieldName, part.string);
    else form.append(part.fieldName, new Blob([readFileSync(part.uri)], { type: part.type }), part.name);
  }
  return form;
}

/** The phone's network: requests, web sockets and the sockets to the printers. */
export class Internet {
  /** How many answers are on their way. The phone's clock stands still until they arrive, so no request times out. */
  awaited = 0;
  private readonly requests = new Map<number, AbortController>();
  private readonly webSockets = new Map<number, WebSocket>();
  private readonly sockets = new Map<number, Socket>();

  constructor(
    private readonly emit: Emit,
    /** Where the sandbox's printers really listen, by the ports that they are known by. */
    private readonly printerPorts: Map<number, number>,
  ) {}

  /**
   * Cuts everything off at once, without closing handshakes.
   */
  close(): void {
    for (const request of this.requests.values()) request.abort();
    for (const socket of this.webSockets.values()) socket.terminate();
    for (const socket of this.sockets.values()) socket.destroy();
  }

  /** `Networking`: HTTP. */
  readonly http = {
    sendRequest: async (
      method: string,
      url: string,
      id: number,
      headers: [string, string][],
      body: RequestBody,
      responseType: string,
    ) => {
      const request = new AbortController();
      this.requests.set(id, request);
      this.awaited += 1;
      try {
        const response = await fetch(url, {
          method,
          headers,
          body: contentOf(body),
          signal: request.signal,
        });
        const data = Buffer.from(await response.arrayBuffer());
        // An abort that comes too late to make `fetch` fail still keeps the answer from the
        // script.
        if (request.signal.aborted) return;
        this.emit('didReceiveNetworkResponse', [
          id,
          response.status,
          Object.fromEntries(response.headers),
          url,
        ]);
        // Anything but text travels as base64, since arbitrary bytes wouldn't survive being read
        // as UTF-8.
        const isText = responseType === 'text' || responseType === '';
        this.emit('didReceiveNetworkData', [id, data.toString(isText ? 'utf8' : 'base64')]);
        this.emit('didCompleteNetworkResponse', [id, null, false]);
      } catch (error) {
        // An abort makes `fetch` reject too, but isn't reported as a failure.
        if (!request.signal.aborted) this.emit('didCompleteNetworkResponse', [id, String(error), false]);
      } finally {
        this.requests.delete(id);
        // Runs after an answer, a failure and the early return alike, so each request is counted
        // down once.
        this.awaited -= 1;
      }
    },
    abortRequest: (id: number) => this.requests.get(id)?.abort(),
  };

  /** `WebSocketModule` */
  readonly web = {
    connect: (url: string, _protocols: string[] | null, _options: object, id: number) => {
      const socket = new WebSocket(url);
      this.webSockets.set(id, socket);
      this.awaited += 1;
      let isAnswered = false;
      const noteAnswer = () => {
        // Both opening and closing call this. Without the flag, one socket would take the count
        // from 1 to 0 on opening and to -1 on closing.
        if (!isAnswered) this.awaited -= 1;
        isAnswered = true;
      };
      socket.on('open', () => {
        noteAnswer();
        this.emit('websocketOpen', { id, protocol: '' });
      });
      socket.on('message', (data, isBinary) => {
        const type = isBinary ? 'binary' : 'text';
        this.emit('websocketMessage', {
          id,
          type,
          data: (data as Buffer).toString(isBinary ? 'base64' : 'utf8'),
        });
      });
      // Doesn't count down here, because `ws` emits `close` after a failed connection as well.
      socket.on('error', ({ message }) => this.emit('websocketFailed', { id, message }));
      socket.on('close', (code, reason) => {
        noteAnswer();
        this.emit('websocketClosed', { id, code, reason: String(reason) });
      });
    },
    send: (text: string, id: number) => this.webSockets.get(id)?.send(text),
    sendBinary: (base64: string, id: number) => this.webSockets.get(id)?.send(Buffer.from(base64, 'base64')),
    close: (_code: number, _reason: string, id: number) => this.webSockets.get(id)?.close(),
  };

  /** `TcpSockets` */
  readonly tcp = {
    connect: (id: number, host: string, port: number) => {
      // A port that isn't in the map is used as it is.
      const socket = createConnection({ host, port: this.printerPorts.get(port) ?? port });
      this.sockets.set(id, socket);
      this.awaited += 1;
      socket.on('connect', () => this.emit('connect', { id, connection: {} }));
      socket.on('data', (data) => this.emit('data', { id, data: data.toString('base64') }));
      socket.on('end', () => this.emit('end', { id }));
      socket.on('error', ({ message }) => this.emit('error', { id, error: message }));
      socket.on('close', (error) => {
        // Unlike a web socket, a printer's connection counts until it is closed, not just until it
        // opens. Node.js emits `close` after an error too, so the error handler leaves the count
        // alone.
        this.awaited -= 1;
        this.emit('close', { id, error });
      });
    },
    // `written` comes once the data is handed over or has failed, and `msgId` tells the script
    // which write it was; `err` is undefined on success.
    write: (id: number, base64: string, msgId: number) =>
      this.sockets
        .get(id)
        ?.write(Buffer.from(base64, 'base64'), (error) =>
          this.emit('written', { id, msgId, err: error?.message }),
        ),
    end: (id: number) => void this.sockets.get(id)?.end(),
    destroy: (id: number) => void this.sockets.get(id)?.destroy(),
    resume: () => {},
  };
}
