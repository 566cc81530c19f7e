import { type ReactNode, useState } from 'react';
import { entityId } from '@/utils/ids';

/** Pass it on to the `BottomSheet`: `{...sheet}`. */
export interface SheetState {
  open: boolean;
  /** Must be called when the sheet has left the screen: only then is the record let go. */
  onClosed: () => void;
}

interface Props<Subject> {
  /** What the sheet is about: a record, its id, or just `true`. The sheet closes when it is null, undefined or false. */
  subject: Subject | null | undefined | false;
  /** Leave it out where a record keeps its id. A newer copy isn't another subject: what was typed in the sheet must stay. */
  isSame?: (one: Subject, other: Subject) => boolean;
  /** Called when the sheet has left the screen. Open the next sheet from here. */
  onClosed?: () => void;
  /** Draws a `BottomSheet`, or a component around one, and hands it `sheet` as props. */
  children: (subject: Subject, sheet: SheetState) => ReactNode;
}

const hasSameId = (one: unknown, other: unknown) =>
  typeof one === 'object' && typeof other === 'object' ? entityId(one) === entityId(other) : one === other;

/** A sheet that starts afresh with each opening and still shows its record while it slides away. */
export function SheetFor<Subject>({ subject, isSame = hasSameId, onClosed, children }: Props<Subject>) {
  const [asked, setAsked] = useState<Props<Subject>['subject']>(null);
  const [shown, setShown] = useState<{ subject: Subject; opening: number } | null>(null);
  const [openings, setOpenings] = useState(0);
  if (subject !== asked) {
    setAsked(subject);
    if (subject) {
      const opening = !asked || !isSame(subject, asked) ? openings + 1 : openings;
      setOpenings(opening);
      setShown({ subject, opening });
    }
  }
  if (!shown) return null;
  return (
    <Opening key={shown.opening}>
      {children(shown.subject, {
        open: Boolean(subject),
        onClosed: () => {
          setShown(null);
          onClosed?.();
        },
      })}
    </Opening>
  );
}

const Opening = ({ children }: { children: ReactNode }) => children;
