/** Drawn, because no icon set has one. */
export function SteeringWheel() {
  // `aria-hidden` keeps the drawing from screen readers, so the control around it needs its own
  // label. The width follows the parent, and the viewBox keeps it square.
  return (
    <svg aria-hidden viewBox="0 0 56 56" className="w-full">
      <circle cx="28" cy="28" r="23" fill="rgb(9 9 11 / 0.4)" stroke="#ffae00" strokeWidth="6" />
      <path d="M6 26h15M35 26h15M28 34v16" stroke="#ffae00" strokeWidth="6" />
      <circle cx="28" cy="27" r="8" fill="#ff6a00" />
      <path d="M28 31v-8m-3.500 3.500L28 23l3.500 3.500" fill="none" stroke="#1f0d00" strokeWidth="2" strokeLinecap="round" />
    </svg>
  );
}
