/**
 * Defines the built-in wallpapers, bubble colours and presets, and the shapes in which a choice is
 * stored. A preset holds only ids, which `resolvePreset` looks up in the lists here, falling back
 * to the defaults. The small builders `solid` and `bubble` fill in the fields that follow from the
 * others, so that a list entry states only what differs.
 */
export interface ChatWallpaper {
  id: string;
  name: string;
  /** A data URL for an upload, and empty for a solid colour. */
  url: string;
  /**
   * Marks a record whose `url` is empty on purpose. Without the flag, the check on stored records
   * would reject it.
   */
  isSolidColor?: true;
  solidColor?: string;
  isCustom?: true;
}

export interface ChatBubbleColor {
  id: string;
  name: string;
  /**
   * Must be "#" and six hex digits, because `bubble` cuts the channels out by position. A stored
   * colour without it is replaced by the default.
   */
  bgHex: string;
  textColor: string;
  /** Part of the stored record; not used for rendering. */
  borderHex: string;
}

export interface ChatThemePreset {
  id: string;
  name: string;
  wallpaperId: string;
  bubbleColorId: string;
}

/**
 * Serves as the initial wallpaper, the target of a reset and the fallback for an unknown preset
 * id.
 */
export const DEFAULT_WALLPAPER: ChatWallpaper = { id: 'boss', name: 'Boss', url: '/Kelumi the boss.jpeg' };

export const PICTURE_WALLPAPERS: ChatWallpaper[] = [
  DEFAULT_WALLPAPER,
  { id: 'military', name: 'Military', url: '/Kelumi the commander.jpeg' },
  { id: 'chop_life', name: 'Chop life', url: '/Kelumi the party goer.jpeg' },
  { id: 'haven_money', name: 'Haven money', url: '/Kelumi the prophet.jpeg' },
];

const solid = (id: string, name: string, solidColor: string): ChatWallpaper => ({ id, name, url: '', isSolidColor: true, solidColor });

export const SOLID_COLORS = [
  solid('solid_obsidian', 'Pure Obsidian', '#050505'),
  solid('solid_carbon', 'Deep Carbon', '#09090b'),
  solid('solid_charcoal', 'Charcoal Slate', '#18181b'),
  solid('solid_midnight', 'Midnight Grey', '#0f172a'),
  solid('solid_espresso', 'Dark Espresso', '#1c1917'),
  solid('solid_amber_night', 'Amber Night', '#1c1008'),
];

const BLACK = '#000000';
const WHITE = '#FFFFFF';

/** The border is the bubble's own colour, or white at `whiteBorder` opacity. */
function bubble(id: string, name: string, bgHex: string, textColor: string, whiteBorder?: number): ChatBubbleColor {
  // Each channel is two hex digits: "#FF5E00" gives 255, 94 and 0, hence `rgba(255, 94, 0, 0.4)`.
  // With a `whiteBorder` of 0.15 the result is `rgba(255, 255, 255, 0.15)`.
  const channels = [1, 3, 5].map((at) => (whiteBorder ? 255 : Number.parseInt(bgHex.slice(at, at + 2), 16)));
  return { id, name, bgHex, textColor, borderHex: `rgba(${channels.join(', ')}, ${whiteBorder ?? 0.4})` };
}

export const DEFAULT_BUBBLE_COLOR = bubble('kelumi_orange', 'Kelumi Orange', '#FF5E00', BLACK);

export const BUBBLE_COLORS = [
  DEFAULT_BUBBLE_COLOR,
  bubble('burnt_orange', 'Burnt Orange', '#C2410C', WHITE),
  bubble('sunset_amber', 'Sunset Amber', '#D97706', BLACK),
  bubble('rich_copper', 'Rich Copper', '#EA580C', WHITE),
  bubble('warm_bronze', 'Warm Bronze', '#92400E', WHITE),
  bubble('deep_rust', 'Deep Rust', '#7C2D12', WHITE),
  bubble('obsidian_black', 'Obsidian', '#18181B', WHITE, 0.15),
  bubble('charcoal_grey', 'Charcoal Grey', '#27272A', WHITE, 0.12),
  bubble('midnight_slate', 'Midnight Slate', '#1E293B', WHITE, 0.12),
  bubble('warm_graphite', 'Graphite', '#3F3F46', WHITE, 0.12),
  bubble('titanium_grey', 'Titanium', '#52525B', WHITE, 0.15),
  bubble('warm_ochre', 'Warm Ochre', '#B45309', BLACK),
];

/**
 * The ids must match entries of the lists above. The compiler does not check them, and a misspelt
 * one silently yields the default.
 */
export const THEME_PRESETS: ChatThemePreset[] = [
  { id: 'theme_boss', name: 'Boss', wallpaperId: 'boss', bubbleColorId: 'kelumi_orange' },
  { id: 'theme_military', name: 'Military', wallpaperId: 'military', bubbleColorId: 'midnight_slate' },
  { id: 'theme_chop_life', name: 'Chop life', wallpaperId: 'chop_life', bubbleColorId: 'sunset_amber' },
  { id: 'theme_haven_money', name: 'Haven money', wallpaperId: 'haven_money', bubbleColorId: 'burnt_orange' },
  { id: 'theme_obsidian', name: 'Obsidian Slate', wallpaperId: 'solid_obsidian', bubbleColorId: 'kelumi_orange' },
  { id: 'theme_graphite', name: 'Graphite Dark', wallpaperId: 'solid_charcoal', bubbleColorId: 'warm_graphite' },
];

/**
 * Pictures and solid colours are searched as one list and the first match wins, so an id must be
 * unique across both.
 */
export const resolvePreset = ({ wallpaperId, bubbleColorId }: ChatThemePreset) => ({
  wallpaper: [...PICTURE_WALLPAPERS, ...SOLID_COLORS].find(({ id }) => id === wallpaperId) ?? DEFAULT_WALLPAPER,
  bubbleColor: BUBBLE_COLORS.find(({ id }) => id === bubbleColorId) ?? DEFAULT_BUBBLE_COLOR,
});
