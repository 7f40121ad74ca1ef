/** A faint, blurred copy of a photo that fills the space around it. */
export function PhotoGlow({ url }: { url: string | undefined }) {
  return <img src={url} alt="" className="pointer-events-none absolute inset-0 size-full object-cover opacity-30 blur-2xl" />;
}
