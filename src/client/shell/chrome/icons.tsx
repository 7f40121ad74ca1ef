/**
 * Draws the bottom bar's own icons as inline SVG that takes its colour from the button around it.
 * The home icon uses one path for both states, filled white when active and outlined otherwise.
 */
export function HomeIcon({ className, isActive = false }: { className: string; isActive?: boolean }) {
  return (
    <svg aria-hidden="true" viewBox="0 0 256 256" className={className}>
      <path
        d="M32 112 128 28l96 84v94a18 18 0 0 1-18 18h-42v-60a18 18 0 0 0-18-18h-36a18 18 0 0 0-18 18v60H50a18 18 0 0 1-18-18z"
        strokeWidth="20"
        strokeLinejoin="round"
        className={isActive ? 'fill-white stroke-white' : 'fill-none stroke-current'}
      />
    </svg>
  );
}

/** An equaliser behind a play button. It is never the active tab's icon, so only its outer bars are in the accent colour. */
export function ReelsIcon({ className }: { className: string }) {
  // The disc in the background colour has a radius of 80, while the ring ends at 70.5 (62 plus
  // half of 17). This leaves a gap of 9.5 between the ring and the bars.
  return (
    <svg aria-hidden="true" viewBox="0 0 240 240" className={className}>
      <g strokeWidth="18" strokeLinecap="round" className="opacity-75">
        <path d="M12 98v44M228 98v44" className="stroke-orange" />
        <path d="M42 70v100M198 70v100" className="stroke-amber" />
      </g>
      <circle cx="120" cy="120" r="80" className="fill-ground" />
      <circle cx="120" cy="120" r="62" strokeWidth="17" className="fill-none stroke-current" />
      <path d="M106 98v44l38-22z" strokeWidth="10" strokeLinejoin="round" className="fill-current stroke-current" />
    </svg>
  );
}
