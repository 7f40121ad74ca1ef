/** The letter K, in a 44 x 44 view box. */
const LETTER =
  '<path d="M14 10v24M15 23l14-13M18 20.5L30 34" fill="none" stroke="#fff" stroke-width="5" stroke-linecap="round" stroke-linejoin="round"/>';

const GRADIENT =
  '<linearGradient id="mark" x2="1" y2="1"><stop stop-color="#ffae00"/><stop offset="1" stop-color="#ff4d00"/></linearGradient>';

/** A radius of 0 fills the whole square, for platforms that apply their own icon mask. */
export function logo(radius: number): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 44 44"><defs>${GRADIENT}</defs><rect width="44" height="44" rx="${radius}" fill="url(#mark)"/>${LETTER}</svg>`;
}

export const coin = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 40"><defs><linearGradient id="gold" x2="1" y2="1"><stop stop-color="#fff1b0"/><stop offset=".45" stop-color="#ffb700"/><stop offset="1" stop-color="#b86b00"/></linearGradient></defs><circle cx="20" cy="20" r="19" fill="url(#gold)"/><circle cx="20" cy="20" r="14.5" fill="none" stroke="#8a4b00" stroke-opacity=".55" stroke-width="1.6"/><path d="M14.5 28V12l11 16V12M11.5 18.2h17M11.5 21.8h17" fill="none" stroke="#6b3600" stroke-width="2.5" stroke-linecap="round" stroke-linejoin="round"/></svg>`;
