import { CreatorInteractionIcon } from '#/client/common/CreatorInteractionIcon.tsx';
import { SearchField } from '#/client/kit/index.ts';
import { getCreatorInteractionPhrase } from '#/shared/interactionCatalog.ts';
import { findTheme, searchThemes } from './themes.ts';

interface ThemePickerProps {
  themeId: string;
  onChange(themeId: string): void;
  search: string;
  onSearch(text: string): void;
}

export function ThemePicker({ themeId, onChange, search, onSearch }: ThemePickerProps) {
  const selected = findTheme(themeId);
  const matches = searchThemes(search);
  return (
    <section aria-label="Custom Like theme" className="flex flex-col gap-3 rounded-card bg-white/4 p-3">
      <header className="flex items-center gap-3 px-1">
        <div className="flex-1">
          <h3 className="font-extrabold text-white">Choose your Custom Like theme</h3>
          <p className="mt-0.5 text-xs text-muted">
            Search all 100 themes. Your selection personalizes the Like button and reaction notification.
          </p>
        </div>
        {selected && <CreatorInteractionIcon emoji={selected.iconEmoji} size={28} />}
      </header>
      <SearchField
        label="Search Custom Like themes"
        placeholder="Search football, Afrobeats, fashion, coding…"
        value={search}
        onChange={onSearch}
      />
      <div className="grid max-h-54 grid-cols-2 gap-1.5 overflow-y-auto sm:grid-cols-3 max-[21rem]:grid-cols-1">
        {matches.map(({ category, iconEmoji, label }) => (
          <button
            key={category}
            type="button"
            aria-pressed={category === themeId}
            onClick={() => onChange(category)}
            className="selectable flex h-11 items-center gap-2 px-2.5 text-left text-xs font-bold text-soft -outline-offset-2 aria-pressed:text-amber"
          >
            <CreatorInteractionIcon emoji={iconEmoji} size={20} />
            <span className="min-w-0">{label}</span>
          </button>
        ))}
        {matches.length === 0 && <p className="col-span-full py-6 text-center text-sm text-muted">No matching themes.</p>}
      </div>
      {selected && (
        <div className="flex items-center gap-3 border-t border-hairline px-1 pt-3">
          <CreatorInteractionIcon emoji={selected.iconEmoji} size={24} />
          <div className="min-w-0">
            <p className="text-sm font-bold text-white">
              {selected.label} · {selected.actionLabel}
            </p>
            <p className="text-xs text-muted">{getCreatorInteractionPhrase(themeId, 'A person', 'post')}</p>
          </div>
        </div>
      )}
    </section>
  );
}
