import { type ComponentType, useState } from 'react';

/** What a sheet made by `freshSheet` gets besides its own props. */
export type Fresh<Props> = Props & {
  /** Has to be called when the sheet has left the screen. */
  onClosed: () => void;
};

/** A sheet that exists only while it is on screen: closed it costs nothing, and what it remembers starts afresh each time. */
export function freshSheet<Props extends { visible: boolean }>(Content: ComponentType<Fresh<Props>>) {
  return function FreshSheet(props: Props) {
    const [isPresent, setPresent] = useState(props.visible);
    if (props.visible && !isPresent) setPresent(true);
    return isPresent ? <Content {...props} onClosed={() => setPresent(false)} /> : null;
  };
}
