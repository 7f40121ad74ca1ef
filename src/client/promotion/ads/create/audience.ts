/** The value is kept and shown in the preview; the label is what the list shows. */
export const LOCATIONS = [
  { value: 'Lagos & Abuja, Nigeria', label: 'Lagos & Abuja (High Density)' },
  { value: 'All Nigeria (National Scale)', label: 'All Nigeria (National Scale)' },
  { value: 'Lagos, Port Harcourt, Abuja', label: 'Lagos, Port Harcourt, Abuja' },
  { value: 'Pan-African (Nigeria, Ghana, South Africa)', label: 'Pan-African (Nigeria, Ghana, Kenya)' },
] as const;

/**
 * Without "as const" the values would widen to string, and Audience could no longer derive its
 * union from this list.
 */
export const AGES = [
  { value: '18-24', label: '18-24' },
  { value: '18-35', label: '18-35' },
  { value: '25-44', label: '25-44' },
] as const;

export interface Audience {
  audienceMode: 'default' | 'custom';
  location: (typeof LOCATIONS)[number]['value'];
  age: (typeof AGES)[number]['value'];
  interests: string[];
}

/**
 * The default mode ignores the location and age that the draft still holds. A custom audience with
 * 'All Nigeria (National Scale)' and '18-24' gives "All Nigeria (National Scale) · Age 18-24";
 * interests are left out.
 */
export const describeAudience = ({ audienceMode, location, age }: Audience): string =>
  audienceMode === 'default' ? 'Default Audience (Nigeria - Kelumi Smart Delivery)' : `${location} · Age ${age}`;
