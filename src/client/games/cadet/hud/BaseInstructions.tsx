/*
 * Shows a fixed summary of the player's tasks; it takes no props, reads no state, and is hidden in
 * windows less than 560 pixels high.
 */
import { ClipboardList } from 'lucide-react';

export const BaseInstructions = () => (
  <section className="glass ml-3 w-64 rounded-card px-3 py-2 text-xs [@media(height<560px)]:hidden">
    <h2 className="flex items-center gap-1.5 font-bold text-amber">
      <ClipboardList aria-hidden size={14} />
      Base Instructions
    </h2>
    <p className="mt-0.5 text-soft">
      Run the obstacle course, examine the peacekeeping exhibits at the pavilion, and report to the instructor for testing. Good answers
      earn a promotion.
    </p>
  </section>
);
