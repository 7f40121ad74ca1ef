import { ButtonsPart, ChoicesPart, FieldsPart, MessagesPart } from './ControlsPart.tsx';
import { OverlaysPart } from './OverlaysPart.tsx';
import { MediaPart, PeoplePart } from './PeopleAndMediaPart.tsx';

/** Every block in its states, for whoever works on the design system. */
export function KitPage() {
  return (
    <main className="mx-auto min-h-dvh max-w-column bg-ground px-5 py-8">
      <h1 className="pb-6 text-3xl font-extrabold text-white">The kit</h1>
      <OverlaysPart />
      <PeoplePart />
      <ButtonsPart />
      <ChoicesPart />
      <FieldsPart />
      <MessagesPart />
      <MediaPart />
    </main>
  );
}
