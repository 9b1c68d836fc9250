import english from '#nls/strings.json'

/** The shell's texts. */
export const i18n = english
