/** A blurred picture behind a room, which lends it that person's colours. Its parent must clip and isolate it. */
export function Aura({ src }: { src: string }) {
  return (
    <span
      key={src}
      aria-hidden
      className="pointer-events-none absolute inset-x-0 top-0 -z-1 block h-96 mask-b-from-10% transition-opacity duration-300 starting:opacity-0"
    >
      <img src={src} alt="" className="size-full scale-125 object-cover opacity-45 blur-[56px] saturate-150" />
    </span>
  );
}
