import { useState } from 'react';

/** The text of a form that stays mounted while it is closed. It returns to `initial` on each opening. */
export function useFormText(isOpen: boolean, initial = '') {
  const [text, setText] = useState(initial);
  const [wasOpen, setWasOpen] = useState(isOpen);
  if (isOpen !== wasOpen) {
    setWasOpen(isOpen);
    if (isOpen) setText(initial);
  }
  return [text, setText] as const;
}
