import { type ReactNode, Suspense, useEffect, useState } from 'react';
import { Spinner } from '#/client/kit/index.ts';

interface OpeningProps {
  /** Nobody pressed anything for it, so nobody waits. */
  quiet?: boolean;
  /** Told when the module has come: an overlay that is open from its start would not slide in. */
  children(isHere: boolean): ReactNode;
}

/** Holds an overlay whose module comes with its first showing, and answers the press that opens it meanwhile. */
export function Opening({ quiet, children }: OpeningProps) {
  return (
    <Suspense fallback={!quiet && <Waiting />}>
      <Arrival>{children}</Arrival>
    </Suspense>
  );
}

function Arrival({ children }: Pick<OpeningProps, 'children'>) {
  const [isHere, setHere] = useState(false);
  useEffect(() => setHere(true), []);
  return children(isHere);
}

/** Fades in late: a quick module shows nothing of it. */
const Waiting = () => (
  <div className="fixed inset-0 z-40 grid place-items-center bg-black/70 text-white transition-opacity delay-150 duration-200 starting:opacity-0">
    <Spinner size={28} label="Opening" />
  </div>
);
