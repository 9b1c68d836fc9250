import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS, type GameType } from '../ACTIVITY_CONSTANTS.ts'

/** Where a type's texts lie in `activity.builder.templates`. */
export const LOCALIZATION_KEYS_BY_ACTIVITY_TYPE = {
  CATEGORIZE: 'categorize',
  CONVEYOR_BELT: 'conveyorBelt',
  CROSSWORD: 'crossword',
  FLASH_CARD: 'flashCards',
  LABELLED_DIAGRAM: 'labeled',
  MATCHING: 'matching',
  MISSING_WORDS: 'missingWords',
  PELMANISM: 'pelmanism',
  SEQUENCING: 'sequencing',
  TIMELINE: 'timeline',
  VENN_DIAGRAM: 'venn',
  WORD_JUMBLE: 'wordJumble',
  WORD_SEARCH: 'wordSearch',
} as const satisfies Partial<Record<GameType, string>>

const ICONS = {
  CATEGORIZE: 'categorize',
  CROSSWORD: 'crossword',
  FLASH_CARD: 'flashcard',
  LABELLED_DIAGRAM: 'label',
  MATCHING: 'matching',
  MISSING_WORDS: 'missingwords',
  PELMANISM: 'pelmanism',
  SEQUENCING: 'sequence',
  TIMELINE: 'timeline',
  VENN_DIAGRAM: 'venn',
  WORD_JUMBLE: 'wordjumble',
  WORD_SEARCH: 'wordsearch',
} satisfies Partial<Record<GameType, string>>

export function getGameIconUrl(type?: string): string {
  return `${ACTIVITY_CONSTANTS.ICONS_LOCATION}/${rowOfType(ICONS, type) ?? 'activity'}.png`
}

/** What teachers call a type of game; nothing for one that has no form. */
export function getGameTypeTitle(type?: string): string {
  const key = rowOfType(LOCALIZATION_KEYS_BY_ACTIVITY_TYPE, type)
  return key ? lang.activity.builder.templates[key].title : ''
}

/** How its form is filled in. */
export function getGameTypeDescription(type?: string): string {
  const key = rowOfType(LOCALIZATION_KEYS_BY_ACTIVITY_TYPE, type)
  return key && key !== 'conveyorBelt' ? lang.activity.builder.templates[key].longDescription : ''
}

/** A table's row for a stored type, which may be any text. */
export function rowOfType<Row>(table: Partial<Record<GameType, Row>>, type = ''): Row | undefined {
  return Object.hasOwn(table, type) ? table[type as GameType] : undefined
}
