/*
 * Searches questions and answers in the order of FAQ_DATA and copies each match with its
 * category's name added, though that name is not searched.
 */
import { textFilter } from '#/services/lib/index.ts';
import { FAQ_DATA, type FaqArticle } from './articles.ts';

export interface FaqMatch extends FaqArticle {
  category: string;
}

/** The articles whose question or text contains `text`. */
export function searchFaqArticles(text: string): FaqMatch[] {
  const matches = textFilter(text);
  return FAQ_DATA.flatMap(({ category, items }) =>
    items.filter(({ question, content }) => matches(question, ...content)).map((article) => ({ ...article, category })),
  );
}
