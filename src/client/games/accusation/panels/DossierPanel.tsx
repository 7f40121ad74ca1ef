/*
 * Lists the collected evidence and, once there is enough of it, offers the way to the hearing. The
 * progress holds ids only; titles and descriptions come from the catalog at render time. The
 * actions' `open` is imported as `show` because the panel has a prop of that name.
 */
import { FileSearch } from 'lucide-react';
import { Button, EmptyState, Sheet, Tag } from '#/client/kit/index.ts';
import { type Action, close, open as show } from '../rules/actions.ts';
import { EVIDENCE_CATALOG, isReadyForHearing, isVindicated } from '../rules/evidence.ts';
import type { AccusationState } from '../state.ts';

interface DossierPanelProps {
  open: boolean;
  state: AccusationState;
  run(action: Action): void;
}

export function DossierPanel({ open, state, run }: DossierPanelProps) {
  // Keeps the order of collection. An id the catalog doesn't know becomes an empty array, which
  // `flatMap` drops, so an old or odd save can't break the list.
  const items = state.evidenceCollected.flatMap((id) => EVIDENCE_CATALOG[id] ?? []);
  // Goes away after the vindication, although the evidence is still complete then.
  const canPresent = isReadyForHearing(state) && !isVindicated(state);
  return (
    <Sheet
      open={open}
      onClose={() => run(close)}
      title="Investigation Evidence Dossier"
      closeLabel="Close"
      footer={
        canPresent && (
          <Button variant="accent" fullWidth onClick={() => run(show('hearing'))}>
            Present Dossier to Tribunal
          </Button>
        )
      }
    >
      {items.length === 0 && (
        <EmptyState icon={FileSearch} title="The folder is empty">
          Talk to Sunny, the barista at the café, and search the desk at your apartment.
        </EmptyState>
      )}
      <ul className="flex flex-col gap-3">
        {items.map(({ id, title, reliability, source, description }) => (
          <li key={id} className="surface p-4">
            <div className="flex items-start justify-between gap-3">
              <h3 className="font-bold text-white">{title}</h3>
              <Tag variant="success">{reliability}</Tag>
            </div>
            <p className="mt-0.5 text-xs text-muted">Source: {source}</p>
            <p className="mt-2 text-sm text-soft">{description}</p>
          </li>
        ))}
      </ul>
    </Sheet>
  );
}
