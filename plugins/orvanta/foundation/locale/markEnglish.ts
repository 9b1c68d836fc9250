/** The attributes that keep the punctuation of a passage in its place where it stays English on an Arabic page. */
export function markEnglish(text: unknown): { lang?: 'en'; dir?: 'ltr' } {
  const isEnglish = typeof text === 'string' && /[a-z]/i.test(text) && !/\p{Script=Arabic}/u.test(text)
  return isEnglish && document.documentElement.dir === 'rtl' ? { lang: 'en', dir: 'ltr' } : {}
}
