import { lang } from '#foundation/locale/lang.ts'
import { getGameIconUrl, LOCALIZATION_KEYS_BY_ACTIVITY_TYPE } from '../../document/gameTypes.ts'

/** The games that a new activity can be, in the order in which they are offered. */
const ACTIVITY_TEMPLATES = [
  'CATEGORIZE',
  'CROSSWORD',
  'FLASH_CARD',
  'LABELLED_DIAGRAM',
  'MATCHING',
  'PELMANISM',
  'SEQUENCING',
  'TIMELINE',
  'VENN_DIAGRAM',
  'WORD_SEARCH',
] as const

export function listTemplates() {
  return ACTIVITY_TEMPLATES.map((type) => {
    const { title, description, longDescription } =
      lang.activity.builder.templates[LOCALIZATION_KEYS_BY_ACTIVITY_TYPE[type]]
    return { type, title, description, longDescription, thumbnail: getGameIconUrl(type) }
  })
}
