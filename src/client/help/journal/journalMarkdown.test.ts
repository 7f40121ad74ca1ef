/*
 * Checks which blocks a Markdown body is turned into, with one small input for each rule. The
 * helpers build the expected blocks, so that a row reads as input beside result. Blocks carry text
 * as written: the row with inline markup expects its tags, asterisks and link back unchanged.
 */
import { expect, test } from 'vitest';
import { type JournalBlock, renderJournalMarkdown } from './journalMarkdown.ts';

const paragraph = (text: string): JournalBlock => ({ type: 'paragraph', text });
const list = (...items: string[]): JournalBlock => ({ type: 'list', items });
/**
 * The level is one more than the number of marks: `#` gives 2 and `###` gives 4. Four marks make
 * no heading.
 */
const heading = (level: 2 | 3 | 4, text: string): JournalBlock => ({ type: 'heading', level, text });
/**
 * The dash after the closing mark separates the speaker, so a dash inside the quote stays in its
 * text.
 */
const quote = (text: string, citation: string): JournalBlock => ({ type: 'quote', text, citation });
/**
 * Only the first colon splits a row, so "At 10:30?" stays whole. A line without a speaker before a
 * colon is kept entire under a default name.
 */
const conversation = (...rows: [speaker: string, words: string][]): JournalBlock => ({
  type: 'conversation',
  rows: rows.map(([speaker, words]) => ({ speaker, words })),
});

test.each<[name: string, body: string | undefined, blocks: JournalBlock[]]>([
  ['no body', undefined, []],
  ['lines of a paragraph', '  one\r\ntwo  \r\n\r\nthree', [paragraph('one two'), paragraph('three')]],
  ['a list between paragraphs', 'before\n- one\n* two\nafter', [paragraph('before'), list('one', 'two'), paragraph('after')]],
  ['lists with an empty line between them', '- one\n\n- two', [list('one'), list('two')]],
  ['headings', '# One\n## Two\n###  Three', [heading(2, 'One'), heading(3, 'Two'), heading(4, 'Three')]],
  ['four marks and a mark without a space', '#### Four\n#Five', [paragraph('#### Four #Five')]],
  ['a quote', '> “One — or two.” — General Wumble', [quote('One — or two.', 'General Wumble')]],
  ['a quote in plain marks', '> "One." — Wumble', [quote('One.', 'Wumble')]],
  ['a quote without a speaker', '> “One.”', [quote('“One.”', 'Kelumi Journal')]],
  ['marks that are no quote', '>\n>one', [paragraph('> >one')]],
  [
    'a conversation',
    'before\n:::conversation\nAuntie Wumble: At 10:30?\n\n  No colon\n: First\n  :::  \nafter',
    [paragraph('before'), conversation(['Auntie Wumble', 'At 10:30?'], ['Wumble', 'No colon'], ['Wumble', ': First']), paragraph('after')],
  ],
  ['an empty conversation', ':::conversation\n:::\nafter', [conversation(), paragraph('after')]],
  ['a conversation that never ends', ':::conversation\nWumble: Hi\n# Title', [conversation(['Wumble', 'Hi'], ['Wumble', '# Title'])]],
  ['inline markup', '<b>one</b> *two* [three](javascript:four)', [paragraph('<b>one</b> *two* [three](javascript:four)')]],
])('%s', (_name, body, blocks) => {
  expect(renderJournalMarkdown(body)).toEqual(blocks);
});
