/** Where the API keeps one post or reel. */
export const postPath = (postId: string): string => `/api/posts/${encodeURIComponent(postId)}`;
