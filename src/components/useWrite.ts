import { useEffect, useRef, useState } from 'react';
import { showToastDone, showToastQueued } from '@/domain/notifications/toastStore';
import { dialogs } from '@/platform/dialogs';
import { ids } from '@/platform/ids';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { writeOutcome } from '@/server/offline/writeOutcome';

type Done = string | { title: string; subtitle: string };

interface Write<Body, Reply> {
  /** All that is sent: by it a repetition is known from a change. */
  body: Body;
  /** What makes it the same write where that isn't all of the body: a reason that was added later, say. */
  intent?: unknown;
  /** Sends it under the key as request id (`idempotencyHeadersForKey`). */
  send: (body: Body, key: string) => Promise<Reply>;
  /** Of the alert about a failure. */
  title: string;
  /** What failed, where the server doesn't say it. Null from a function that has told the user itself. */
  failed: string | ((error: unknown) => string | null);
  /** Told once the server has it: "Customer added". A function makes it from the reply; null tells nothing. */
  done?: Done | ((reply: Reply) => Done | null);
  /** Called while the screen is there only. Without a reply the write waits on the device for the network. */
  onDone?: (reply?: Reply) => void;
}

/** "failed" is also what a write hears that comes while another one runs. */
type Outcome = 'saved' | 'queued' | 'failed';

/** A form can't be compared with another by its text. */
const contentOf = (body: unknown) => (body instanceof FormData ? body : JSON.stringify(body));

/** For a button that writes: two taps write once, and so does the same content sent again after a lost reply. */
export function useWrite() {
  const [busy, setBusy] = useState(false);
  const mounted = useRef(true);
  const running = useRef<{ content: unknown; outcome: Promise<Outcome> }>(null);
  /** What failed last. The server may have done it and only its reply was lost. */
  const unsure = useRef<{ content: unknown; key: string }>(null);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  async function run<Body, Reply>(write: Write<Body, Reply>, content: unknown): Promise<Outcome> {
    const { body, send, title, failed, done, onDone } = write;
    const key = unsure.current?.content === content ? unsure.current!.key : ids.uuid();
    unsure.current = { content, key };
    const result = await writeOutcome(Promise.resolve().then(() => send(body, key)));
    running.current = null;
    if (mounted.current) setBusy(false);
    if (result.outcome === 'failed') {
      const text = typeof failed === 'string' ? failed : failed(result.error);
      if (text !== null) void dialogs.alert(title, sanitizeUserFacingError(result.error, text));
      return 'failed';
    }
    unsure.current = null;
    if (result.outcome === 'queued') showToastQueued(result.cause);
    else {
      const told = typeof done === 'function' ? done(result.value) : done;
      if (told) showToastDone(typeof told === 'string' ? { title: told } : told);
    }
    if (mounted.current) onDone?.(result.outcome === 'saved' ? result.value : undefined);
    return result.outcome;
  }

  function write<Body, Reply>(request: Write<Body, Reply>): Promise<Outcome> {
    const content = contentOf(request.intent ?? request.body);
    if (running.current) {
      // Another content than the one on its way is not written, and whoever showed it already takes it back.
      return running.current.content === content ? running.current.outcome : Promise.resolve('failed');
    }
    setBusy(true);
    const outcome = run(request, content);
    running.current = { content, outcome };
    return outcome;
  }

  return { busy, write };
}
