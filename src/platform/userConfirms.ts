import { dialogs } from '@/platform/dialogs';

/** The words on the buttons. What can't be undone is `destructive`. */
type Answers = { cancel: string } & ({ confirm: string } | { destructive: string });

/** Asks before something is done. False also when the session ended meanwhile. */
export async function userConfirms(title: string, question: string, answers: Answers): Promise<boolean> {
  const confirm =
    'confirm' in answers
      ? { text: answers.confirm }
      : ({ text: answers.destructive, style: 'destructive' } as const);
  return (await dialogs.choose(title, question, [{ text: answers.cancel, style: 'cancel' }, confirm])) === 1;
}
