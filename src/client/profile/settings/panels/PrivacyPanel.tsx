/*
 * Renders messaging and privacy controls that are all fixed: both chip groups stay on "everyone"
 * and the three switches stay off. Each control gets the same `refuse` handler, so a tap ends in
 * the shared not-available call and no choice is stored. The note at the end points to blocking as
 * the thing that does work.
 */
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { Chips, DemoNote, Switch } from '#/client/kit/index.ts';
import { notAvailable } from '#/services/lib/index.ts';

/**
 * The wrapper drops whatever a control passes to `onChange`, so `notAvailable` is called without
 * arguments.
 */
const refuse = () => notAvailable();

/**
 * `nobody` is only the wording of the `none` choice, which lets messaging say "Nobody" and
 * comments say "Disabled" over the same value.
 */
function Audience({ label, hint, nobody }: { label: string; hint: string; nobody: string }) {
  const options = [
    { value: 'everyone', label: 'Everyone' },
    { value: 'followers', label: 'Followers Only' },
    { value: 'none', label: nobody },
  ];
  return (
    <div className="pb-2">
      <p className="font-semibold text-white">{label}</p>
      <p className="mb-2.5 text-sm text-muted">{hint}</p>
      <Chips label={label} options={options} value="everyone" onChange={refuse} wrap className="gap-1.5! *:grow *:justify-center *:px-3" />
    </div>
  );
}

/** The server enforces none of these settings, so each control shows what really applies and cannot be changed. */
export default function PrivacyPanel() {
  return (
    <PanelBlock title="Messaging & Comments">
      <Audience label="Who can message me" hint="Restrict direct messages inbox" nobody="Nobody" />
      <Audience label="Who can comment" hint="Control active comment sections" nobody="Disabled" />
      <div className="divide-y divide-hairline border-t border-hairline *:py-3.5">
        <Switch label="Private Account Profile" hint="Lock posts for non-followers" checked={false} onChange={refuse} />
        <Switch label="Hide Online / Activity Status" hint="Mutes yellow online indicator dots" checked={false} onChange={refuse} />
        <Switch label="Block Screenshots on Premium Content" hint="Requires DRM subscription" checked={false} onChange={refuse} />
      </div>
      <DemoNote>These settings cannot be changed yet. To stop someone from reaching you, block their account.</DemoNote>
    </PanelBlock>
  );
}
