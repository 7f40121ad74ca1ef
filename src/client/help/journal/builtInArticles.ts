/*
 * Holds the articles that are bundled with the app and uses them to fill gaps in loaded ones. The
 * bodies are Markdown files imported as raw strings, while titles, covers and search texts are
 * written here. The slug ties everything together: `builtInArticle` looks an article up by it, and
 * `mergeFallbackArticle` uses that lookup to find the counterpart of a loaded post. Merging builds
 * a new object, so neither the loaded post nor the table changes.
 */
import type { JournalPost } from '#/services/journalService.ts';
import bicycle from './articles/bicycle.md?raw';
import docks from './articles/docks.md?raw';
import missedCall from './articles/missed-call.md?raw';
import painter from './articles/painter.md?raw';
import suit from './articles/suit.md?raw';

/**
 * Spread first into each entry, so a field written in the entry itself would win. Without a
 * publication date, `formatJournalDate` gives "Kelumi Journal" where a date would stand.
 */
const shared = { authorName: 'Kelumi Editorial Desk', publishedAt: null, updatedAt: 0 };

/** The articles that come with the app. A server's articles replace them; see `mergeFallbackArticle`. */
export const JOURNAL_FALLBACK_POSTS: JournalPost[] = [
  {
    ...shared,
    id: 'blog_viral_people',
    slug: 'he-sold-his-car-to-buy-a-bicycle',
    category: 'Creator Playbook',
    title: 'He Sold His Car to Buy a Bicycle',
    excerpt:
      'A savings collector in Lagos carried his customers’ accounts in his head. If you are chasing a million views, borrow his route first.',
    bodyMarkdown: bicycle,
    coverImageUrl: '/journal/collector.jpg',
    seoTitle: 'Going Viral or Being Missed: A Lagos Lesson | Kelumi Journal',
    seoDescription: 'What the savings collector of Somolu can teach creators about viral videos, regulars and a community that comes back.',
  },
  {
    ...shared,
    id: 'blog_data_costs',
    slug: 'the-missed-call-was-free',
    category: 'African Digital Culture',
    title: 'The Missed Call Was Free',
    excerpt: 'Before we compressed video, we compressed phone calls. How to make things for people who pay by the megabyte.',
    bodyMarkdown: missedCall,
    coverImageUrl: '/journal/night-plan.jpg',
    seoTitle: 'Flashing, Beeping and the Price of Mobile Data | Kelumi Journal',
    seoDescription:
      'Your audience buys every video twice: with time and with data. A short history of the missed call, and one sum to know by heart.',
  },
  {
    ...shared,
    id: 'blog_charge_for_work',
    slug: 'the-suit-was-in-the-price',
    category: 'Money & Monetisation',
    title: 'The Suit Was in the Price',
    excerpt: 'Seydou Keïta lent his customers a suit, a watch and a radio. On what people pay for, and how to work out what to charge.',
    bodyMarkdown: suit,
    coverImageUrl: '/journal/studio.jpg',
    seoTitle: 'How to Price Creative Work Without Apologising | Kelumi Journal',
    seoDescription:
      'A portrait studio in Bamako, a sum on the back of an envelope and a free text message: how to set a price and keep it.',
  },
  {
    ...shared,
    id: 'blog_pop_culture',
    slug: 'the-painter-had-not-seen-the-film',
    category: 'Culture & Entertainment',
    title: 'The Painter Had Not Seen the Film',
    excerpt: 'Ghana’s travelling cinemas drew their crowds with scenes that nobody had shot. They knew something about trends, too.',
    bodyMarkdown: painter,
    coverImageUrl: '/journal/cinema.jpg',
    seoTitle: 'Film Posters, Kwaito and What to Do With a Trend | Kelumi Journal',
    seoDescription:
      'Hand-painted posters, slowed-down records and a stock of blank cassettes: how African pop culture makes borrowed things its own.',
  },
  {
    ...shared,
    id: 'blog_more_than_content',
    slug: 'first-the-docks-then-the-camera',
    category: 'Creator Playbook',
    title: 'First the Docks, Then the Camera',
    excerpt: 'Ousmane Sembène was forty when his first film was shown. By then he had something to put in it.',
    bodyMarkdown: docks,
    coverImageUrl: '/journal/docker.jpg',
    seoTitle: 'Have Something to Say Before You Film It | Kelumi Journal',
    seoDescription:
      'Ousmane Sembène unloaded ships before he made films. A week with a notebook, for creators who have run out of things to post.',
  },
];

/**
 * Compares slugs exactly and gives undefined for an unknown one. Changing a slug in the table
 * therefore also cuts the article's link to a loaded post with the old slug.
 */
export const builtInArticle = (slug: string): JournalPost | undefined => JOURNAL_FALLBACK_POSTS.find((post) => post.slug === slug);

/** Servers may hold plain-text versions of the built-in articles. Those keep the built-in body, with its quotes and conversations. */
export function mergeFallbackArticle(post: JournalPost): JournalPost {
  // Only the slug is compared; a loaded post may have a different id. A post without a built-in
  // counterpart is returned as it is.
  const builtIn = builtInArticle(post.slug);
  if (!builtIn) return post;
  // A body counts as rich if it contains a conversation marker or a quote line that opens with a
  // curly mark. "plain paragraphs" or a missing body gives false and is replaced, while `> “A
  // quote.” — Wumble` gives true and is kept.
  const isRich = /:::conversation|> “/.test(post.bodyMarkdown ?? '');
  // All other fields, such as the title, come from the loaded post. An empty cover address counts
  // as missing because of `||` and is filled from the built-in article.
  return {
    ...post,
    bodyMarkdown: isRich ? post.bodyMarkdown : builtIn.bodyMarkdown,
    coverImageUrl: post.coverImageUrl || builtIn.coverImageUrl,
  };
}
