import { useState } from 'react';
import { Field, Segments, Select, Switch } from '#/client/kit/index.ts';
import { useCurrentUserId } from '#/services/accountScope.ts';
import { getMyPostRecords } from '#/services/feedService.ts';
import { useRequest } from '#/services/lib/index.ts';
import type { DetailsProps } from './postDetails.ts';
import { openSeriesOf } from './series.ts';

const MAX_TITLE_LENGTH = 120;
const MAX_EPISODES = 500;

interface CountFieldProps {
  label: string;
  value: number;
  max: number;
  onChange(value: number): void;
}

/** Reports at least 1, but may look empty while the user replaces the number. */
function CountField({ label, value, max, onChange }: CountFieldProps) {
  const [isEmpty, setEmpty] = useState(false);
  const change = (text: string) => {
    setEmpty(text === '');
    onChange(Math.max(1, Number(text) || 1));
  };
  return (
    <Field
      label={label}
      type="number"
      inputMode="numeric"
      min={1}
      max={max}
      value={isEmpty ? '' : String(value)}
      onChange={change}
      onBlur={() => setEmpty(false)}
      className="min-w-0 flex-1"
    />
  );
}

export function SeriesPanel({ details, onChange }: DetailsProps) {
  const { isSeries, existingSeries, seriesTitle, totalEpisodes, episodeNumber, hasNextTitle, nextTitle } = details;
  const { data: openSeries = [] } = useRequest(useCurrentUserId(), async () => openSeriesOf(await getMyPostRecords()));
  const continueSeries = (id?: string) => {
    const chosen = openSeries.find(({ seriesId }) => seriesId === id) ?? openSeries[0];
    if (chosen) onChange({ existingSeries: chosen, episodeNumber: chosen.nextEpisode });
  };
  return (
    <section className="surface px-4 py-2">
      <Switch
        label="Add to Series"
        hint="Connect video into an ordered sequence"
        checked={isSeries}
        onChange={(on) => onChange({ isSeries: on })}
      />
      {isSeries && (
        <div className="grid gap-3 py-2">
          <Segments
            label="Series"
            options={[
              { value: 'new', label: 'Create New Series' },
              { value: 'existing', label: 'Add to Existing', disabled: openSeries.length === 0 },
            ]}
            value={existingSeries ? 'existing' : 'new'}
            onChange={(mode) => (mode === 'new' ? onChange({ existingSeries: undefined }) : continueSeries(existingSeries?.seriesId))}
          />
          {existingSeries ? (
            <Select
              label="Existing series"
              labelHidden
              options={openSeries.map((series) => ({
                value: series.seriesId,
                label: `${series.seriesTitle} · ${series.totalEpisodes} episodes`,
              }))}
              value={existingSeries.seriesId}
              onChange={continueSeries}
            />
          ) : (
            <Field
              label="Series title"
              labelHidden
              placeholder="Series title (required)"
              maxLength={MAX_TITLE_LENGTH}
              value={seriesTitle}
              onChange={(title) => onChange({ seriesTitle: title })}
            />
          )}
          <div className="flex items-end gap-3">
            {!existingSeries && (
              <CountField
                label="Total episodes"
                value={totalEpisodes}
                max={MAX_EPISODES}
                onChange={(total) => onChange({ totalEpisodes: Math.min(MAX_EPISODES, total) })}
              />
            )}
            <CountField
              label="Episode number"
              value={episodeNumber}
              max={existingSeries?.totalEpisodes ?? totalEpisodes}
              onChange={(episode) => onChange({ episodeNumber: episode })}
            />
          </div>
          <Switch label="Add next-episode title" checked={hasNextTitle} onChange={(on) => onChange({ hasNextTitle: on })} />
          {hasNextTitle && (
            <Field
              label="Next episode title"
              labelHidden
              placeholder="Next episode title (optional)"
              maxLength={MAX_TITLE_LENGTH}
              value={nextTitle}
              onChange={(title) => onChange({ nextTitle: title })}
            />
          )}
        </div>
      )}
    </section>
  );
}
