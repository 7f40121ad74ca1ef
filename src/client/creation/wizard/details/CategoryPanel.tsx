import { Check } from 'lucide-react';
import { useState } from 'react';
import { cx, Tag } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import type { DetailsProps } from './postDetails.ts';

const MAX_CATEGORIES = 2;

const REELS_CATEGORY_OPTIONS = [
  { id: 'Science', description: 'Inventions, tech breakdowns, space, research & discoveries' },
  { id: 'Military', description: 'Defence updates, tactical operations, hardware & geopolitical security' },
  {
    id: 'NCB',
    description:
      'Not Concerned But... Commentary, reactions, debates, unsolicited opinions, inserting into situations & public discussions',
    badge: 'Not Concerned But...',
  },
];

export function CategoryPanel({ details: { categories }, onChange }: DetailsProps) {
  const [wasRefused, setRefused] = useState(false);
  const toggle = (id: string) => {
    const next = categories.includes(id) ? categories.filter((other) => other !== id) : [...categories, id];
    setRefused(next.length > MAX_CATEGORIES);
    if (next.length > MAX_CATEGORIES) notify('Maximum 2 categories allowed per Reel', 'error');
    else onChange({ categories: next });
  };
  return (
    <section className="grid gap-2 rounded-media bg-panel p-4">
      <div className="flex flex-wrap items-baseline justify-between gap-x-2">
        <h3 className="font-semibold text-white">
          Reels Category <span className="text-xs font-medium text-muted">(Optional)</span>
        </h3>
        <p className="text-xs text-muted">{categories.length > 0 ? `${categories.length} of 2 selected` : 'No category selected'}</p>
      </div>
      <p className="mb-1 text-sm text-muted">
        Optional: choose up to 2 categories to help people discover your Reel. Without a category, it can still appear in For You.
      </p>
      {REELS_CATEGORY_OPTIONS.map(({ id, description, badge }) => {
        const isChosen = categories.includes(id);
        return (
          <button
            key={id}
            type="button"
            aria-pressed={isChosen}
            onClick={() => toggle(id)}
            className={cx(
              'flex items-center gap-3 rounded-card px-4 py-3 text-left',
              isChosen ? 'bg-amber/12' : 'bg-white/4 hover:bg-white/8',
            )}
          >
            <span className="min-w-0 flex-1">
              <span className="flex items-center gap-2 font-semibold text-white">
                {id} {badge && <Tag>{badge}</Tag>}
              </span>
              <span className="mt-0.5 block text-xs text-muted">{description}</span>
            </span>
            <span
              className={cx(
                'grid size-5.5 place-items-center rounded-tail',
                isChosen ? 'bg-amber text-ink' : 'ring-[1.5px] ring-white/35 ring-inset',
              )}
            >
              {isChosen && <Check aria-hidden size={14} strokeWidth={3.5} />}
            </span>
          </button>
        );
      })}
      {wasRefused && <p className="text-sm text-red-soft">Maximum of 2 categories can be selected per Reel.</p>}
      {categories.length > 0 && (
        <p className="mt-1 flex flex-wrap gap-1.5">
          <span className="w-full text-xs text-muted">Feed Distribution Eligibility:</span>
          {[...categories, 'For You'].map((name) => (
            <Tag key={name}>{name} Feed</Tag>
          ))}
        </p>
      )}
    </section>
  );
}
