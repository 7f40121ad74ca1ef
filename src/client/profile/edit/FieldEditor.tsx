/*
 * Renders the input for one profile field, with its help text, a character counter and, for the
 * category, suggestions to tap. It holds no state: typing and tapping both report through
 * `onChange`, and the parent passes the new draft back as `text`.
 */
import { handleHint } from '#/client/common/handleHint.ts';
import { Chips, Field } from '#/client/kit/index.ts';
import { profileLink } from '#/services/state/appLinks.ts';
import { cleanHandle } from '#/shared/handle.ts';
import { withoutScheme } from '../profile.ts';
import { FIELDS, type FieldName, inputAttributes } from './fields.ts';

/**
 * Value and label are the same because a category is stored as plain text. Any other text can be
 * typed as well.
 */
const PROFILE_CATEGORY_SUGGESTIONS = [
  'Musician',
  'Comedian',
  'Artist',
  'Fashion',
  'Tech',
  'Dance',
  'Gaming',
  'Food',
  'Fitness',
  'Education',
  'Film & Visuals',
  'Design',
].map((label) => ({ value: label, label }));

interface FieldEditorProps {
  field: FieldName;
  /**
   * The stored text, as opposed to the draft. It can raise the input's limit: a stored category of
   * 45 characters allows 45 instead of 30.
   */
  saved: string;
  text: string;
  onChange(text: string): void;
}

export function FieldEditor({ field, saved, text, onChange }: FieldEditorProps) {
  const { title, limit, placeholder, help } = FIELDS[field];
  const isHandle = field === 'username';
  // The category has an empty help text, so it gets no counter either. For a username, a message
  // from `handleHint` takes the place of the help.
  const hint = help && (
    <span className="flex justify-between gap-4">
      <span className="min-w-0">
        {isHandle && <span className="mb-1 block truncate font-semibold text-soft">{withoutScheme(profileLink(text))}</span>}
        {(isHandle && handleHint(text)) || help}
      </span>
      <span className="shrink-0 tabular-nums">
        {text.length}/{limit}
      </span>
    </span>
  );
  return (
    <>
      <Field
        label={title}
        labelHidden
        autoFocus={field !== 'category'}
        autoComplete="off"
        {...inputAttributes(field, saved)}
        placeholder={placeholder}
        start={isHandle && <span className="-mr-2 font-bold text-muted">@</span>}
        value={text}
        onChange={(typed) => onChange(isHandle ? cleanHandle(typed) : typed)}
        hint={hint}
      />
      {field === 'category' && (
        <Chips
          label="Suggested categories"
          options={PROFILE_CATEGORY_SUGGESTIONS}
          value={text}
          onChange={onChange}
          variant="accent"
          wrap
          className="mt-5"
        />
      )}
    </>
  );
}
