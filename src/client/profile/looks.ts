// The theme presets and button finishes that a Pro account can choose for its profile.

export interface ThemePreset {
  id: string;
  label: string;
  description: string;
  swatches: readonly string[];
  /** The page's colour. Without it, the app's own. */
  background?: string;
  /** The CSS background of the cover when there is no banner or video. */
  band?: string;
}

const band = (from: string, to: string, glow: string): string =>
  `radial-gradient(70% 90% at 85% 0, ${glow}, transparent), linear-gradient(110deg, ${from}, ${to})`;

export const PROFILE_THEME_PRESETS: readonly ThemePreset[] = [
  { id: 'default', label: 'Default Dark', description: 'Classic pure black', swatches: ['#000000', '#18181b', '#71717a'] },
  {
    id: 'obsidian',
    label: 'Obsidian',
    description: 'Pure deep pitch black',
    swatches: ['#050506', '#18181b', '#27272a'],
    background: '#050506',
    band: band('#18181b', '#09090b', '#27272a'),
  },
  {
    id: 'amber_ember',
    label: 'Amber Ember',
    description: 'Warm orange glow',
    swatches: ['#FFAE00', '#FF5E00', '#3a1900'],
    background: '#0d0702',
    band: band('#FFAE0080', '#FF5E0080', '#FFAE0080'),
  },
  {
    id: 'smoked_carbon',
    label: 'Smoked Carbon',
    description: 'Muted grey tone',
    swatches: ['#52525b', '#27272a', '#18181b'],
    background: '#0e0e11',
    band: band('#3f3f46', '#27272a', '#71717a99'),
  },
  {
    id: 'flame_minimal',
    label: 'Flame Minimal',
    description: 'Accent orange highlight',
    swatches: ['#FF5E00', '#000000', '#27272a'],
    background: '#0c0401',
    band: band('#FF5E0073', '#FF5E0014', '#FF5E0080'),
  },
];

export const themeOf = (id: string): ThemePreset | undefined => PROFILE_THEME_PRESETS.find((preset) => preset.id === id);

export const PROFILE_BUTTON_STYLES = [
  { id: 'solid', label: 'Solid Dark', description: 'Standard matte zinc finish' },
  { id: 'glass', label: 'Glassy Frosted', description: 'Translucent backdrop blur finish' },
] as const;

/** Classes that turn a "soft" button into the given finish. */
export const finishOf = (buttonStyle: string): string =>
  buttonStyle === 'glass' ? 'bg-white/12! shadow-[inset_0_1px_0_rgb(255_255_255/0.28)] backdrop-blur-md hover:bg-white/20!' : '';
