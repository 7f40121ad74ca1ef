import { notAvailable } from '#/services/lib/index.ts';

/** Always on: there is no smaller quality to send, and pretending otherwise would cost the user mobile data. */
export function HdToggle() {
  return (
    <button
      type="button"
      title="HD Quality"
      aria-pressed
      onClick={() => notAvailable()}
      className="grid size-11 shrink-0 place-items-center rounded-full"
    >
      <span className="rounded-tail px-1.5 py-0.5 text-xs font-extrabold text-amber ring-[1.5px] ring-inset">HD</span>
    </button>
  );
}
