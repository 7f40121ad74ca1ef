import { ButtonsSection, ChoicesSection, FieldsSection, StatesSection } from './ControlSections.tsx';
import { OverlaysSection } from './OverlaysSection.tsx';
import { MediaSection, PeopleSection } from './PeopleAndMediaSections.tsx';

/** A gallery of every kit component in its states, served at /kit in development. */
export function KitPage() {
  return (
    <main className="mx-auto min-h-dvh max-w-column bg-ground px-5 py-8">
      <h1 className="pb-6 text-3xl font-extrabold text-white">The kit</h1>
      <OverlaysSection />
      <PeopleSection />
      <ButtonsSection />
      <ChoicesSection />
      <FieldsSection />
      <StatesSection />
      <MediaSection />
    </main>
  );
}
