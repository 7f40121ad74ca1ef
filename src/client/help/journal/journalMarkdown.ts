/**
 * Turns an article's body into a flat list of typed blocks in one pass over its lines. Text lines
 * and list items are collected in two buffers, while headings, quotes and conversations are added
 * at once, after both buffers are emptied, so the blocks keep the order of the source.
 */
export interface ConversationRow {
  speaker: string;
  words: string;
}

/** All texts are plain text: the dialect has no inline markup. */
export type JournalBlock =
  | { type: 'paragraph'; text: string }
  | { type: 'list'; items: string[] }
  | { type: 'heading'; level: 2 | 3 | 4; text: string }
  | { type: 'quote'; text: string; citation: string }
  | { type: 'conversation'; rows: ConversationRow[] };

/** `> “Words.” — Speaker` */
function readQuote(content: string): JournalBlock {
  // The last dash counts, so a quote may contain " — " itself: "A — B — Ada" gives the text "A —
  // B" and the citation "Ada".
  const separator = content.lastIndexOf(' — ');
  if (separator < 1) return { type: 'quote', text: content, citation: 'Kelumi Journal' };
  const text = content.slice(0, separator).replace(/^[“"]/, '').replace(/[”"]$/, '');
  return { type: 'quote', text, citation: content.slice(separator + 3) };
}

/** `Speaker: words` */
function readRow(row: string): ConversationRow {
  // Only the first colon splits: "Ada: at 10:30" gives the words "at 10:30".
  const colon = row.indexOf(':');
  return colon > 0 ? { speaker: row.slice(0, colon), words: row.slice(colon + 1).trim() } : { speaker: 'Wumble', words: row };
}

/**
 * Parses an article's body: paragraphs, "- " lists, headings of one to three "#", "> " quotes, and conversations between the
 * lines ":::conversation" and ":::".
 */
export function renderJournalMarkdown(body: string | null | undefined): JournalBlock[] {
  const blocks: JournalBlock[] = [];
  let paragraph: string[] = [];
  let items: string[] = [];
  const endParagraph = () => {
    if (paragraph.length > 0) blocks.push({ type: 'paragraph', text: paragraph.join(' ') });
    paragraph = [];
  };
  const endList = () => {
    if (items.length > 0) blocks.push({ type: 'list', items });
    items = [];
  };
  const add = (block: JournalBlock) => {
    endParagraph();
    endList();
    blocks.push(block);
  };

  const lines = (body ?? '')
    .replaceAll('\r', '')
    .split('\n')
    .map((line) => line.trim());
  for (let index = 0; index < lines.length; index += 1) {
    const line = lines[index] ?? '';
    // The page's own title is level 1, so "#" becomes level 2 and "###" level 4. Four marks don't
    // match and stay paragraph text.
    const [, marks = '', heading] = /^(#{1,3})\s+(.+)$/.exec(line) ?? [];
    const [, item] = /^[-*]\s+(.+)$/.exec(line) ?? [];
    if (line === ':::conversation') {
      // Without a closing line the conversation takes the rest of the body.
      const end = lines.indexOf(':::', index);
      const rows = lines.slice(index + 1, end < 0 ? undefined : end);
      add({ type: 'conversation', rows: rows.filter(Boolean).map(readRow) });
      index = end < 0 ? lines.length : end;
    } else if (line.startsWith('> ')) {
      add(readQuote(line.slice(2)));
    } else if (heading) {
      add({ type: 'heading', level: (marks.length + 1) as 2 | 3 | 4, text: heading });
    } else if (item) {
      endParagraph();
      items.push(item);
    } else {
      // Text and blank lines both end a list, so at most one buffer is ever filled.
      endList();
      if (line) paragraph.push(line);
      else endParagraph();
    }
  }
  endParagraph();
  endList();
  return blocks;
}
