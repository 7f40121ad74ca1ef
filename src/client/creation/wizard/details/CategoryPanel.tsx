import { useState } from 'react';
import { RadioList, Tag } from '#/client/kit/index.ts';
import { notify } from '#/services/lib/index.ts';
import type { DetailsProps } from './postDetails.ts';

const MAX_CATEGORIES = 2;

const REELS_CATEGORY_OPTIONS = [
  { value: 'Science', label: 'Science', hint: 'Inventions, tech breakdowns, space, research & discoveries' },
  { value: 'Military', label: 'Military', hint: 'Defence updates, tactical operations, hardware & geopolitical security' },
  {
    value: 'NCB',
    label: (
      <>
        NCB <Tag>Not Concerned But...</Tag>
      </>
    ),
    hint: 'Not Concerned But... Commentary, reactions, debates, unsolicited opinions, inserting into situations & public discussions',
  },
];

export function CategoryPanel({ details: { categories }, onChange }: DetailsProps) {
  const [wasRefused, setRefused] = useState(false);
  const choose = (next: string[]) => {
    setRefused(next.length > MAX_CATEGORIES);
    if (next.length > MAX_CATEGORIES) notify('Maximum 2 categories allowed per Reel', 'error');
    else onChange({ categories: next });
  };
  return (
    <section className="surface grid gap-2 p-4">
      <div className="flex flex-wrap items-baseline justify-between gap-x-2">
        <h3 className="font-semibold text-white">
          Reels Category <span className="text-xs font-medium text-muted">(Optional)</span>
        </h3>
        <p className="text-xs text-muted">{categories.length > 0 ? `${categories.length} of 2 selected` : 'No category selected'}</p>
      </div>
      <p className="mb-1 text-sm text-muted">
        Optional: choose up to 2 categories to help people discover your Reel. Without a category, it can still appear in For You.
      </p>
      <RadioList multiple label="Reels Category" options={REELS_CATEGORY_OPTIONS} value={categories} onChange={choose} />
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
