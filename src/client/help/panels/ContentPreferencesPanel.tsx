/*
 * Shows the settings for language, video quality, data use and hidden words. Most controls read
 * and write one panel store, and a handler that changes a value also announces it. Data saver is
 * the exception: its value comes from a service of its own, and a visitor who isn't signed in
 * can't change it. Hidden words are a fixed list, so adding or removing one only reports that this
 * isn't available.
 */
import type { FormEvent } from 'react';
import { PanelBlock } from '#/client/common/PanelBlock.tsx';
import { announce, panelStore } from '#/client/common/settingsPanel.ts';
import { WordTags } from '#/client/common/WordTags.tsx';
import { Button, DemoNote, Field, Select, Switch } from '#/client/kit/index.ts';
import { useAuthState } from '#/services/auth/index.ts';
import { setDataSaverEnabled, useDataSaver } from '#/services/dataSaverPreference.ts';
import { notAvailable, useStore } from '#/services/lib/index.ts';

/**
 * The label is also the value, so the store holds the full text. Renaming "English (US)" here
 * means changing the default in `preferences` too, or the select starts with a value that matches
 * no option.
 */
const LANGUAGES = [
  'English (US)',
  'Yoruba (Nigeria)',
  'Hausa (Nigeria)',
  'Igbo (Nigeria)',
  'French (France)',
  'Spanish (ES)',
  'Arabic (Saudi Arabia)',
].map((label) => ({ value: label, label }));

const QUALITIES = [
  { value: 'auto', label: 'Auto (Recommended for Africa)' },
  { value: '1080p', label: '1080p (Full HD - High Data Usage)' },
  { value: '720p', label: '720p (HD Quality)' },
  { value: '480p', label: '480p (Standard Definition)' },
  { value: '360p', label: '360p (Data Saver Ultra Low)' },
];

/** Examples: no post is filtered by its words. */
const MUTED_WORDS = ['gore', 'gambling', 'scams'];

/**
 * The defaults of the two selects must be values from LANGUAGES and QUALITIES. Data saver has no
 * entry here, because a copy could disagree with the service's value.
 */
const preferences = panelStore({
  appLanguage: 'English (US)',
  mobileVideoQuality: 'auto',
  hardwareCompositing: true,
  auto: true,
  mutedWordInput: '',
});

/**
 * Keeps the choice so that the select shows it, but the message tells the user that the app's
 * language stays the same.
 */
function chooseLanguage(appLanguage: string): void {
  preferences.set({ appLanguage });
  announce('Kelumi is in English for now.', 'info');
}

function chooseQuality(mobileVideoQuality: string): void {
  preferences.set({ mobileVideoQuality });
  // Only 1080p has a message of its own. The others put the value in capitals: "720p" is announced
  // as "720P" and "auto" as "AUTO".
  if (mobileVideoQuality === '1080p') announce('Mobile video quality set to 1080p (Full HD)!');
  else announce(`Mobile data video quality set to ${mobileVideoQuality.toUpperCase()}`);
}

/**
 * Writes to the service, not to `preferences`. The switch then shows what `useDataSaver` returns.
 */
function switchDataSaver(isOn: boolean): void {
  setDataSaverEnabled(isOn);
  announce(isOn ? 'Data Saver Enabled' : 'Data Saver Disabled');
}

function switchCompositing(hardwareCompositing: boolean): void {
  preferences.set({ hardwareCompositing });
  announce(hardwareCompositing ? 'Hardware Compositing Acceleration Active! ⚡' : 'Hardware acceleration disabled');
}

function HiddenWords() {
  const input = useStore(preferences, ({ mutedWordInput }) => mutedWordInput);

  function addMutedWord(event: FormEvent): void {
    // Without this the browser would submit the form itself and load the page again.
    event.preventDefault();
    // Normalised before the comparison, because the words in the list are in lower case: " Gore "
    // becomes "gore", which is already listed, so nothing happens. Blank input does nothing
    // either, while "music" gets the notice. The typed text stays in the field in each case.
    const word = input.trim().toLowerCase();
    if (word && !MUTED_WORDS.includes(word)) notAvailable();
  }

  return (
    <PanelBlock title="Hidden Words (Mute feed posts)">
      <form onSubmit={addMutedWord} className="flex gap-2">
        <Field
          label="Word to hide"
          labelHidden
          variant="pill"
          placeholder="Add keyword (e.g. gambling)..."
          autoComplete="off"
          value={input}
          onChange={(mutedWordInput) => preferences.set({ mutedWordInput })}
          className="min-w-0 flex-1 [&_input]:placeholder:text-sm"
        />
        <Button type="submit">Add</Button>
      </form>
      <WordTags words={MUTED_WORDS} onRemove={() => notAvailable()} />
      <DemoNote>These words are examples. Posts are not hidden by their words yet.</DemoNote>
    </PanelBlock>
  );
}

export default function ContentPreferencesPanel() {
  const { appLanguage, mobileVideoQuality, hardwareCompositing, auto } = useStore(preferences, (state) => state);
  // Decides both whether the data saver switch can be used and which hint explains it.
  const { isAuthenticated } = useAuthState();
  const isDataSaverOn = useDataSaver();
  return (
    <>
      <PanelBlock title="App Language">
        <Select label="App Language" labelHidden options={LANGUAGES} value={appLanguage} onChange={chooseLanguage} />
      </PanelBlock>

      <PanelBlock title="Network & Reel Video Quality">
        <Select label="Reel & Video Playback Quality" options={QUALITIES} value={mobileVideoQuality} onChange={chooseQuality} />
        <p className="text-sm text-muted">Choose 1080p if you have unlimited mobile data, or Auto for dynamic adjustments.</p>
        <div className="divide-y divide-hairline *:py-3.5">
          <Switch
            label="Next 2 Reels Buffer"
            accessibleName="Next 2 Reels Buffer disabled"
            hint="Disabled to prevent videos downloading ahead of viewing"
            checked={false}
            disabled
            onChange={() => {}}
          />
          <Switch
            label="Data Saver Mode"
            hint={
              isAuthenticated
                ? 'Keeps videos and media on lower-data settings. You can change this anytime.'
                : 'Always enabled for visitors. Register to change this setting.'
            }
            checked={isDataSaverOn}
            disabled={!isAuthenticated}
            onChange={switchDataSaver}
          />
          <Switch
            label="Low-End Device Hardware Compositing"
            hint="GPU hardware layer acceleration for smooth 60fps on older phones"
            checked={hardwareCompositing}
            onChange={switchCompositing}
          />
          <Switch
            label="Auto-Download Media on Wi-Fi"
            hint="Saves mobile data by caching high-res media only on Wi-Fi"
            checked={auto}
            onChange={(isOn) => preferences.set({ auto: isOn })}
          />
        </div>
        <DemoNote>
          Only Data Saver Mode takes effect today. The app is in English, and the other choices on this page are a preview.
        </DemoNote>
      </PanelBlock>

      <HiddenWords />
    </>
  );
}
