// The form of the policy documents. In every text, **two asterisks** make a phrase bold.
import type { Icon } from '#/client/kit/index.ts';

/** "danger" marks sanctions and prohibitions. */
export type Tone = 'accent' | 'success' | 'danger';

export interface Group {
  title: string;
  icon?: Icon;
  tone?: Tone;
  /** Sets the group apart on a surface of its own. */
  boxed?: boolean;
  blocks: Block[];
}

export interface DocumentButton {
  label: string;
  icon?: Icon;
  onClick(): void;
}

export type Block =
  | string
  /** An emphasised paragraph. A "note" is a quiet aside. */
  | { text: string; as: 'strong' | 'note' | Tone }
  /**
   * "tiles" are short entries in two columns, "phrases" the same for quotations, "line" is one line of text with commas, and
   * "record" such a line in a box.
   */
  | { items: string[]; as?: 'steps' | 'tiles' | 'phrases' | 'chips' | 'line' | 'record' }
  | Group
  /** Side by side if there is room. */
  | { columns: [Group, Group] }
  | { buttons: DocumentButton[] };

export interface PolicySection extends Omit<Group, 'boxed'> {
  /** A framed card for people in distress, with the same colours in both themes. */
  urgent?: boolean;
}

export interface Policy {
  badge: string;
  title: string;
  /** The date of the last change, or a subtitle. */
  subtitle: string;
  introduction: string;
  /** Whom the document binds. */
  scope: string;
  /** A legal text has its headings in capitals and no dividers. */
  legal?: boolean;
  /** Numbers the sections. */
  numbered?: boolean;
  sections: PolicySection[];
  closing?: { title: string; blocks: Block[] };
  button: DocumentButton;
}
