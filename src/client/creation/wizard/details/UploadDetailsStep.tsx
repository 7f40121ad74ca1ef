import { Button, DemoNote, Disclosure, Field, Segments, Select, Switch } from '#/client/kit/index.ts';
import { notAvailable, notify, useStore } from '#/services/lib/index.ts';
import { publishing } from '#/services/state/publishing.ts';
import type { PostType } from '../../publish/payload.ts';
import { publishPost } from '../../publish/publishPost.ts';
import { changeDetails, discardDraft, draft } from '../draft.ts';
import { StepFrame } from '../StepFrame.tsx';
import { useSelectedItems } from '../selection.ts';
import { CaptionPanel } from './CaptionPanel.tsx';
import { CategoryPanel } from './CategoryPanel.tsx';
import { buildPublishPayload, type DetailsProps, refusalOf } from './postDetails.ts';
import { SeriesPanel } from './SeriesPanel.tsx';

const TITLES = { post: 'Post Details', reels: 'Reel Details', status: 'Status Update' };

/** The server has no audiences: every post is public. */
const AUDIENCES = [
  { value: 'Everyone', label: 'Everyone' },
  { value: 'Friends', label: 'Friends Only' },
  { value: 'Only Me', label: 'Only Me' },
] as const;

const LOCATION_OPTIONS = [
  { value: '', label: 'Add location' },
  ...[
    'Lagos, NIGERIA 🇳🇬',
    'Accra, GHANA 🇬🇭',
    'Nairobi, KENYA 🇰🇪',
    'Cape Town, SOUTH AFRICA 🇿🇦',
    'Ibadan, NIGERIA 🇳🇬',
    'London, UK 🇬🇧',
    'Houston, TX 🇺🇸',
    'Paris, FRANCE 🇫🇷',
  ].map((value) => ({ value, label: value.replace(/,.*/, '') })),
];

interface UploadDetailsStepProps {
  postType: PostType;
  onBack(): void;
}

export function UploadDetailsStep({ postType, onBack }: UploadDetailsStepProps) {
  const details = useStore(draft, (state) => state.details);
  const items = useSelectedItems();
  const { isSubmitting, uploadError } = useStore(publishing, ({ upload, uploadError }) => ({ isSubmitting: upload !== null, uploadError }));

  const submitDetails = async () => {
    // Until it is published: closing the wizard must not cost a post that waits for a sign-in or the network.
    draft.set({ isKept: true, postType });
    const refusal = refusalOf(postType, details);
    if (refusal) notify(refusal, 'error');
    else if (await publishPost(buildPublishPayload(postType, items, details))) discardDraft();
  };
  const keepDraft = () => {
    draft.set({ isKept: true, postType });
    notify('Draft kept until the app is closed or reloaded');
    onBack();
  };

  return (
    <StepFrame
      title={TITLES[postType]}
      exit="Back"
      onExit={onBack}
      footer={
        <>
          {uploadError && (
            <div role="alert" className="rounded-card bg-red/12 px-4 py-3 text-sm">
              <p className="font-bold text-red-soft">Upload failed</p>
              <p className="line-clamp-4 wrap-anywhere text-white">{uploadError}</p>
              <p className="text-soft">
                Your selected {items.some(({ type }) => type === 'video') ? 'video' : 'photo'} is still here. Check your connection and tap
                Post to retry.
              </p>
            </div>
          )}
          {postType === 'status' && (
            <DemoNote className="justify-center">A status is an ordinary post: it stays until you delete it.</DemoNote>
          )}
          <div className="grid grid-cols-[1fr_2fr] gap-3">
            <Button onClick={keepDraft}>Drafts</Button>
            <Button variant="accent" loading={isSubmitting} onClick={submitDetails}>
              {isSubmitting ? 'Preparing…' : postType === 'status' ? 'Share to Status' : 'Post'}
            </Button>
          </div>
        </>
      }
    >
      <CaptionPanel postType={postType} details={details} onChange={changeDetails} />
      {postType === 'reels' && <CategoryPanel details={details} onChange={changeDetails} />}
      <section className="surface p-4">
        <h3 className="mb-2 text-sm font-semibold text-soft">Who can view this</h3>
        <Segments
          label="Who can view this"
          options={AUDIENCES}
          value="Everyone"
          onChange={(audience) => audience !== 'Everyone' && notAvailable()}
          className="mb-4"
        />
        <Select label="Location" options={LOCATION_OPTIONS} value={details.location} onChange={(location) => changeDetails({ location })} />
      </section>
      {postType !== 'status' && <SeriesPanel details={details} onChange={changeDetails} />}
      <CommercePanel postType={postType} details={details} onChange={changeDetails} />
      <Disclosure title="More options">
        <Switch label="Allow Comments" checked onChange={() => notAvailable()} />
        <Switch
          label="Allow Sound Reuse"
          hint="Allow other creators to use this audio"
          checked={details.allowSoundReuse}
          onChange={(allowSoundReuse) => changeDetails({ allowSoundReuse })}
        />
        <Switch label="Allow Downloads" checked onChange={() => notAvailable()} />
      </Disclosure>
    </StepFrame>
  );
}

interface CommercePanelProps extends DetailsProps {
  postType: PostType;
}

function CommercePanel({ postType, details: { isBrandPost, isSponsoredPost, isEcommerce, price }, onChange }: CommercePanelProps) {
  return (
    <section className="surface px-4 py-2">
      <Switch
        label="Brand association"
        hint="Marks content with brand partnership"
        checked={isBrandPost}
        onChange={(on) => onChange({ isBrandPost: on })}
      />
      <Switch
        label="Sponsored content"
        hint="Marks content with sponsored badge"
        checked={isSponsoredPost}
        onChange={(on) => onChange({ isSponsoredPost: on })}
      />
      {(isBrandPost || isSponsoredPost) && (
        <DemoNote className="py-1">Posts do not show these marks yet. Mention the partner in your caption.</DemoNote>
      )}
      <Switch label="Product post" hint="Links an active checkout" checked={isEcommerce} onChange={(on) => onChange({ isEcommerce: on })} />
      {isEcommerce && (
        <>
          <DemoNote className="py-1">
            {postType === 'reels' ? 'Reels do not show a price yet, and nothing' : 'Your post shows the price, but nothing'} can be bought
            on Kelumi yet.
          </DemoNote>
          <Field
            label="Price (₦)"
            start={<span className="font-bold text-amber">₦</span>}
            inputMode="decimal"
            placeholder="Enter item cost..."
            value={price}
            onChange={(text) => onChange({ price: text })}
            className="py-2"
          />
        </>
      )}
    </section>
  );
}
