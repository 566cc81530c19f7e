import { useWrite } from '@/components/useWrite';
import { TITLE } from './crewWords';

/** For a button that acts on an account at once, without a form. `done`: told once the server has it. */
export function useCrewAction<Body>(send: (body: Body, key: string) => Promise<unknown>, done: string) {
  const { busy, write } = useWrite();
  const act = (body: Body) => write({ body, send, title: TITLE, failed: 'Action failed', done });
  return { busy, act };
}
