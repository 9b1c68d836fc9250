/** Tells a page that something which it shows can be fetched again. It carries no content, so that rights are asked as ever. */
export interface News {
  type: 'feed' | 'roster' | 'session' | 'work' | 'marks'
  /** Of the post, the class or the delivered assignment. */
  id: string
}

/** Where all pages of a user hear it. */
export const newsAddress = (userId: string) => `news.${userId}`
