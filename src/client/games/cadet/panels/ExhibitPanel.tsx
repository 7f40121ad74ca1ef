/*
 * Shows the text of the exhibit that the visit has open, and closes it through `closePanel`.
 */
import { Button, Dialog, useLast } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import type { Academy } from '../academy.ts';
import { closePanel } from '../rules/visit.ts';

export function ExhibitPanel({ visit, tap }: Academy) {
  const exhibit = useStore(visit, (state) => state.exhibit);
  // The content comes from `shown`, but `open` follows `exhibit` itself, so remembered text cannot
  // hold the dialog open. With nothing to show yet, the panel renders nothing at all.
  const shown = useLast(exhibit);
  if (!shown) return null;
  const close = () => tap(closePanel);
  return (
    <Dialog
      open={exhibit !== null}
      onClose={close}
      size="wide"
      eyebrow={<p className="mb-1 pr-10 text-sm font-bold text-amber">{shown.category}</p>}
      title={shown.title}
      closeLabel="Close"
      actions={
        <Button variant="accent" onClick={close}>
          Exhibit Logged · Close
        </Button>
      }
    >
      <p>{shown.description}</p>
      <section className="mt-4 rounded-card bg-raised p-4">
        <h3 className="text-sm font-bold text-amber">Historical Doctrine</h3>
        <p className="mt-1">{shown.historicalContext}</p>
      </section>
    </Dialog>
  );
}
