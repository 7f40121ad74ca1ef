/** The API path of a post or reel. */
export const postPath = (postId: string): string => `/api/posts/${encodeURIComponent(postId)}`;
