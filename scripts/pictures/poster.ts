/** A still picture. Its key in a table of posters is the file's path in `public/`, such as "journal/market.jpg". */
export interface Poster {
  svg: string;
  width: number;
  height: number;
}

export type Posters = Record<string, Poster>;
