/*
 * Draws the heading of the subscription hub from fixed content, without props or state. The row of
 * drawings is hidden from assistive technology, which leaves the `h2` as the text to read out.
 * Crown and plus sign are positioned against the `relative` span around the logo.
 */
import { Crown } from 'lucide-react';
import { KELUMILogo } from '#/client/common/KELUMILogo.tsx';
import { CowrieDoodle } from '../perks/doodles.tsx';

export function HubHeader() {
  return (
    <header className="text-center">
      <div aria-hidden className="flex items-center justify-center gap-7 pt-10">
        <CowrieDoodle size={32} rotation={-18} className="opacity-60" />
        <span className="relative flex">
          <Crown size={20} className="absolute -top-5 left-1/2 -translate-x-1/2 fill-amber text-amber" />
          <KELUMILogo size={46} alt="" />
          <span className="absolute -top-2 -right-4 text-2xl font-extrabold text-orange">+</span>
        </span>
        <CowrieDoodle size={32} rotation={18} className="opacity-60" />
      </div>
      <h2 className="mt-2 text-2xl font-extrabold text-white">
        One subscription. <span className="block text-amber">Access to more.</span>
      </h2>
    </header>
  );
}
