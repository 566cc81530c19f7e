import { useEffect, useRef, useState } from 'react';
import { showToastDone, showToastQueued } from '@/domain/notifications/toastStore';
import { currentTexts, formatMsg } from '@/i18n';
import { dialogs } from '@/platform/dialogs';
import { ids } from '@/platform/ids';
import { sanitizeUserFacingError } from '@/server/http/errors';
import { writeOutcome } from '@/server/offline/writeOutcome';

type Done = string | { title: string; subtitle: string };

interface Write<Body, Reply> {
  /** All that is sent. Two writes with the same body count as one that is repeated. */
  body: Body;
  /**
   * Decides in place of `body` whether a write is the same as the last one. For a write whose body may differ at the
   * second try, say by a reason that was added.
   */
  intent?: unknown;
  /** Sends the body with `key` as its request id (`idempotencyHeadersForKey`). */
  send: (body: Body, key: string) => Promise<Reply>;
  /** Title of the alert if it fails. */
  title: string;
  /** Where the title names no subject: the page, which the alert names instead if it has been left meanwhile. */
  page?: string;
  /** The alert's text where the server gives none. A function that returns null has told the user itself. */
  failed: string | ((error: unknown) => string | null);
  /** The toast after the server has saved it: "Customer added". A function makes it from the reply; null shows none. */
  done?: Done | ((reply: Reply) => Done | null);
  /** Not called once the screen has been left. Without `reply` the write waits on the device for the network. */
  onDone?: (reply?: Reply) => void;
}

/** "failed" is also the answer to a write that was refused because another one is running. */
type Outcome = 'saved' | 'queued' | 'failed';

/** Two `FormData` can't be compared by their content, so each counts as new unless it is the same object. */
const contentOf = (body: unknown) => (body instanceof FormData ? body : JSON.stringify(body));

/**
 * For a button that saves something. A double tap saves once. If the reply was lost and the user sends the same
 * content again, it goes with the same key, and the server doesn't do it twice.
 */
export function useWrite() {
  const [busy, setBusy] = useState(false);
  const mounted = useRef(true);
  const running = useRef<{ content: unknown; outcome: Promise<Outcome> }>(null);
  /** The last write that failed. The server may have saved it all the same, if only its reply was lost. */
  const unsure = useRef<{ content: unknown; key: string }>(null);
  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  async function run<Body, Reply>(write: Write<Body, Reply>, content: unknown): Promise<Outcome> {
    const { body, send, title, page, failed, done, onDone } = write;
    const key = unsure.current?.content === content ? unsure.current!.key : ids.uuid();
    unsure.current = { content, key };
    const result = await writeOutcome(Promise.resolve().then(() => send(body, key)));
    running.current = null;
    if (mounted.current) setBusy(false);
    if (result.outcome === 'failed') {
      const text = typeof failed === 'string' ? failed : failed(result.error);
      const heading = page && !mounted.current ? formatMsg(currentTexts().pageNotSaved, { page }) : title;
      if (text !== null) void dialogs.alert(heading, sanitizeUserFacingError(result.error, text));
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
      // One write at a time. "failed" makes a switch that already shows the refused value go back to its old one.
      return running.current.content === content ? running.current.outcome : Promise.resolve('failed');
    }
    setBusy(true);
    const outcome = run(request, content);
    running.current = { content, outcome };
    return outcome;
  }

  return { busy, write };
}
