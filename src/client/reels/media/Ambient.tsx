/** A blurred copy of a picture, which fills the bars around letterboxed media. */
export function Ambient({ src }: { src: string | undefined }) {
  return (
    <div className="pointer-events-none absolute inset-0 overflow-hidden">
      {src && <img src={src} alt="" referrerPolicy="no-referrer" className="size-full scale-125 object-cover opacity-40 blur-2xl" />}
      <div className="absolute inset-0 bg-linear-to-b from-black/20 to-black/50" />
    </div>
  );
}
