import { useNavigation, usePreventRemove } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { useTranslation } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { useTypedChanges } from './typedChanges';

/**
 * For forms in which people type line after line: whoever leaves with changes is asked first, whatever way he takes.
 * `typed` is all that the form holds; while it `isSaving`, nothing gets lost. Returns what leaves without the question:
 * for after the save.
 */
export function useLeaveQuestion(typed: unknown, isSaving: boolean): (go: () => void) => void {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const content = JSON.stringify(typed);
  const [start] = useState(content);
  const isAsking = useRef(false);
  const isSaved = useRef(false);
  const hasChanges = content !== start && !isSaving;
  useTypedChanges(hasChanges);
  usePreventRemove(hasChanges, async ({ data: { action } }) => {
    if (isSaved.current) return navigation.dispatch(action);
    if (isAsking.current) return;
    isAsking.current = true;
    const answers = { cancel: t.cancel, destructive: t.leaveConfirm };
    const isLeaving = await userConfirms(t.leaveQuestion, '', answers);
    isAsking.current = false;
    if (isLeaving) navigation.dispatch(action);
  });
  return (go) => {
    isSaved.current = true;
    go();
  };
}
