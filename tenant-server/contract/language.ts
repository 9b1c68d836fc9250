/** Holds the language that a page's address asks for, so that mails, exports and help come in it too. */
export const LANGUAGE_COOKIE = 'ov_language'
