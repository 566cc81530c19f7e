import { useNavigation, usePreventRemove, usePreventRemoveContext, useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { useTypedChanges } from './typedChanges';

/** Asks whether what is typed may get lost. While the question is open, whoever asks again gets "no". */
function useQuestion(): () => Promise<boolean> {
  const { t } = useTranslation();
  const isAsking = useRef(false);
  return async () => {
    if (isAsking.current) return false;
    isAsking.current = true;
    const answers = { cancel: t.cancel, destructive: t.leaveConfirm };
    const isLeaving = await userConfirms(t.leaveQuestion, '', answers);
    isAsking.current = false;
    return isLeaving;
  };
}

/**
 * Whoever leaves a form with changes is asked first, whatever way he takes. `typed` is all that the form holds, or, for a form
 * that stays open after a save, what `useForm` calls `changed`. While it `isSaving`, only what was typed since can get lost.
 * Returns what leaves without the question: for after the save.
 */
export function useLeaveQuestion(typed: unknown, isSaving: boolean): (go: () => void) => void {
  const navigation = useNavigation();
  const mayLose = useQuestion();
  const content = JSON.stringify(typed);
  const [start] = useState(content);
  /** What a save that runs has taken with it. */
  const sent = useRef(content);
  useEffect(() => {
    if (!isSaving) sent.current = content;
  }, [content, isSaving]);
  const isSaved = useRef(false);
  const hasChanges = content !== (isSaving ? sent.current : start);
  useTypedChanges(hasChanges);
  usePreventRemove(hasChanges, async ({ data: { action } }) => {
    if (isSaved.current) return navigation.dispatch(action);
    // The save may have left the form while the question was open.
    if ((await mayLose()) && !isSaved.current) navigation.dispatch(action);
  });
  return (go) => {
    isSaved.current = true;
    go();
  };
}

/** For a page whose tabs hold forms with `useLeaveQuestion`: opening another tab asks the same. */
export function useTabQuestion(): (go: () => void) => Promise<void> {
  const { key } = useRoute();
  const { preventedRoutes } = usePreventRemoveContext();
  const mayLose = useQuestion();
  return async (go) => {
    if (!preventedRoutes[key] || (await mayLose())) go();
  };
}
