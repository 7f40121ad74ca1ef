/*
 * Offers prepared messages to copy, with the user's main link already inserted, followed by the
 * promotion rules. The texts come from materials.ts and change as soon as the store holds a main
 * link.
 */
import { Card } from '#/client/kit/index.ts';
import { useStore } from '#/services/lib/index.ts';
import { type Growth, mainLink } from '../growth.ts';
import { CopyButton, Inset, LinkText, SectionHeading } from '../parts.tsx';
import { invitations, PROMOTION_RULES } from './materials.ts';

export function MaterialsSection({ growth }: { growth: Growth }) {
  // Without a main link this is undefined, which makes invitations use its default placeholder in
  // place of a link.
  const url = useStore(growth, (state) => mainLink(state.dashboard)?.url);
  // The text on a card is exactly the text that its button copies, placeholder included. The
  // material's key also tells the copy buttons apart.
  return (
    <>
      <SectionHeading title="Campaign materials">
        Ready-to-use content to help you invite friends, creators, and communities to Kelumi. Personalize a message, add your link, and
        share.
      </SectionHeading>
      <Inset title="Your tracked link">
        {url ? <LinkText>{url}</LinkText> : 'Create your link with the orange invite button above before sharing.'}
      </Inset>
      {invitations(url).map(({ key, title, text }) => (
        <Card key={key} title={title}>
          <p className="text-sm text-soft wrap-anywhere">{text}</p>
          <CopyButton growth={growth} text={text} copyKey={key} label="Copy text" />
        </Card>
      ))}
      <Card title="Promotion rules">
        <ul className="flex list-disc flex-col gap-2 pl-5 text-sm text-soft marker:text-amber">
          {PROMOTION_RULES.map((rule) => (
            <li key={rule}>{rule}</li>
          ))}
        </ul>
      </Card>
    </>
  );
}
