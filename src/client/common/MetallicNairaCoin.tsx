/** The naira symbol: an N and two bars. */
const NAIRA = 'M35 66V34h7l16 21V34h7v32h-7L42 45v21zM27 43h46v4H27zM27 51h46v4H27z';

/** Offset and colour of the copies that give the symbol depth, back to front. */
const DEPTH: [number, string][] = [
  [2.5, '#4a2400'],
  [2, '#5e3000'],
  [1.5, '#753d00'],
];

/** Radius, colour and opacity of the rings around the face. */
const RINGS: [number, string, number][] = [
  [39.5, '#8a4b00', 0.55],
  [38.5, '#fff3c4', 0.9],
  [34.5, '#8a4b00', 0.45],
  [33.8, '#fff3c4', 0.3],
];

/**
 * The fills that the shapes below look up through `paint`, so a name changed here must change
 * there too. A slanted gradient runs from the top left to the bottom right of its shape, the
 * others straight down. Each stop is an offset from 0 to 1, a colour and an optional opacity,
 * which is full when omitted. Offsets are also the React keys, so they must differ within one
 * gradient. `rimHighlight` fades from 0.6 to 0 over the height of the upper half circle, so the
 * shine vanishes where the arc ends.
 */
const GRADIENTS: { name: string; slanted: boolean; stops: [number, string, number?][] }[] = [
  {
    name: 'bezelGrad',
    slanted: true,
    stops: [
      [0, '#fff1b0'],
      [0.35, '#ffc31f'],
      [0.7, '#d98200'],
      [1, '#6b3600'],
    ],
  },
  {
    name: 'faceGrad',
    slanted: true,
    stops: [
      [0, '#fff6d0'],
      [0.3, '#ffc31f'],
      [1, '#cf7d00'],
    ],
  },
  {
    name: 'nairaFace',
    slanted: false,
    stops: [
      [0, '#ffffff'],
      [0.35, '#ffeaa3'],
      [0.75, '#ffc31f'],
      [1, '#c47a00'],
    ],
  },
  {
    name: 'nairaExtrusion',
    slanted: true,
    stops: [
      [0, '#c47a00'],
      [0.5, '#6b3600'],
      [1, '#241000'],
    ],
  },
  {
    name: 'rimHighlight',
    slanted: false,
    stops: [
      [0, '#ffffff', 0.6],
      [1, '#ffffff', 0],
    ],
  },
];

/** The gold tip coin. `id` is used in the ids of its SVG definitions and must be unique on the page. */
export function MetallicNairaCoin({ id = 'coin', size = 36 }: { id?: string; size?: number }) {
  // Refers to a definition of this coin: with the id "coin", `paint('faceGrad')` gives
  // `url(#faceGrad-coin)`. The suffix matters because SVG ids are shared by the whole page. SVG
  // paints in document order, so the shadow, bezel, face, rings and symbol must stay in that
  // sequence. Within the symbol, the copies go from the largest shift down and to the left, 2.5,
  // to the unshifted face on top.
  const paint = (name: string) => `url(#${name}-${id})`;
  return (
    <span className="inline-block shrink-0 select-none" style={{ width: size, height: size }}>
      <svg viewBox="0 0 100 100" width={size} height={size} aria-hidden className="block overflow-visible">
        <defs>
          <filter id={`coinDropShadow-${id}`} x="-20%" y="-20%" width="140%" height="140%">
            <feDropShadow dx="0" dy="5" stdDeviation="4" floodColor="#000" floodOpacity="0.4" />
          </filter>
          {GRADIENTS.map(({ name, slanted, stops }) => (
            <linearGradient key={name} id={`${name}-${id}`} x2={slanted ? 1 : 0} y2="1">
              {stops.map(([offset, colour, opacity]) => (
                <stop key={offset} offset={offset} stopColor={colour} stopOpacity={opacity} />
              ))}
            </linearGradient>
          ))}
        </defs>
        <circle cx="50" cy="50" r="45" fill="#000" fillOpacity="0.15" filter={paint('coinDropShadow')} />
        <circle cx="48" cy="52" r="45" fill={paint('bezelGrad')} />
        <circle cx="50" cy="50" r="45" fill={paint('bezelGrad')} />
        <circle cx="50" cy="50" r="42.5" fill={paint('faceGrad')} stroke="#fff1b0" strokeWidth="0.6" />
        {RINGS.map(([radius, colour, opacity]) => (
          <circle key={radius} cx="50" cy="50" r={radius} fill="none" stroke={colour} strokeOpacity={opacity} />
        ))}
        <path d="M12 50a38 38 0 0 1 76 0" fill="none" stroke={paint('rimHighlight')} strokeWidth="1.5" strokeLinecap="round" />
        <g transform="translate(1 -1)">
          {DEPTH.map(([shift, colour]) => (
            <path key={shift} d={NAIRA} fill={colour} transform={`translate(${-shift} ${shift})`} />
          ))}
          <path d={NAIRA} fill={paint('nairaExtrusion')} transform="translate(-1 1)" />
          <path d={NAIRA} fill={paint('nairaExtrusion')} transform="translate(-0.5 0.5)" />
          <path d={NAIRA} fill={paint('nairaFace')} stroke="#fff7d6" strokeWidth="0.5" />
        </g>
      </svg>
    </span>
  );
}
