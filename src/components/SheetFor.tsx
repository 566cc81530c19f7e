import { type ReactNode, useState } from 'react';
import { entityId } from '@/utils/ids';

/** What a sheet about one record takes over: for its `BottomSheet`. */
export interface SheetState {
  open: boolean;
  /** Has to be called when the sheet has left the screen. */
  onClosed: () => void;
}

interface Props<Subject> {
  /** What the sheet is about: a record, its id, or just `true`. Without one it closes. */
  subject: Subject | null | undefined | false;
  /** The sheet has left the screen: the moment to open the next one. */
  onClosed?: () => void;
  /** A `BottomSheet`, or a component around one, that gets `sheet` as props. */
  children: (subject: Subject, sheet: SheetState) => ReactNode;
}

/** A newer copy of a record is still the same subject, and what was typed about it stays. */
const isAnother = (one: unknown, other: unknown) =>
  typeof one === 'object' && typeof other === 'object' ? entityId(one) !== entityId(other) : one !== other;

/** A sheet that starts afresh for each opening, and keeps its record to be seen while it goes. */
export function SheetFor<Subject>({ subject, onClosed, children }: Props<Subject>) {
  const [asked, setAsked] = useState<Props<Subject>['subject']>(null);
  const [shown, setShown] = useState<{ subject: Subject; opening: number } | null>(null);
  const [openings, setOpenings] = useState(0);
  if (subject !== asked) {
    setAsked(subject);
    if (subject) {
      const opening = !asked || isAnother(subject, asked) ? openings + 1 : openings;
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
