import { Info } from 'lucide-react';
import type { ReactNode } from 'react';
import { IconButton } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';

interface SectionProps {
  title: string;
  /** Explains the section in a toast, behind an information button. */
  info?: string;
  /** Shown at the end of the title's line. */
  end?: ReactNode;
  children: ReactNode;
}

export function Section({ title, info, end, children }: SectionProps) {
  return (
    <section>
      <div className="mb-1.5 flex min-h-11 items-center gap-0.5 large-text:flex-wrap">
        <h2 className="text-lg font-extrabold text-white">{title}</h2>
        {info && <IconButton label={`About: ${title}`} icon={Info} iconSize={18} variant="faint" onClick={() => notify(info)} />}
        {end && <div className="ml-auto flex items-center">{end}</div>}
      </div>
      {children}
    </section>
  );
}
