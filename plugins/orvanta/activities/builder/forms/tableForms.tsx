/*
 * Turns short column descriptions into form components for the games whose content fits in one
 * table. Each description takes the builder's texts and returns a DatasetConfig, and formWith
 * wraps it in a component that passes it to TemplateForm, which draws the grid and handles every
 * change. The games' constants supply the character limits of the text columns.
 */
import { lang } from '#foundation/locale/lang.ts'
import { ACTIVITY_CONSTANTS } from '../../ACTIVITY_CONSTANTS.ts'
import type { DatasetColumn, DatasetConfig } from './DatasetConfig.ts'
import { type FormProps, TemplateForm } from './TemplateForm.tsx'

/* The forms of the games for which a table is enough. */

const { CATEGORIZE, CROSSWORD, FLASH_CARD, MATCHING, SEQUENCING, WORD_JUMBLE, WORD_SEARCH } = ACTIVITY_CONSTANTS.GAMES

type Texts = typeof lang.activity.builder.templates
type Game = { TEXT: { CHARACTER_LIMIT: { MAX: number } } }

/**
 * getConfig is created once per form, outside rendering, so the useMemo in TemplateForm keeps one
 * config from render to render. The texts are read when it is called, not when the module loads,
 * so lang may be filled after the import.
 */
function formWith(describe: (texts: Texts) => DatasetConfig) {
  const getConfig = () => describe(lang.activity.builder.templates)
  return (form: FormProps) => <TemplateForm {...form} getConfig={getConfig} />
}

const text = ({ TEXT }: Game, title: string): DatasetColumn => ({
  title,
  type: 'text',
  characterLimit: TEXT.CHARACTER_LIMIT.MAX,
})

/**
 * The type has to follow the spread, or the 'text' from the spread would win.
 */
const textAndImage = (game: Game, title: string): DatasetColumn => ({ ...text(game, title), type: 'textAndImage' })

export const CategorizeForm = formWith(({ categorize: { categoryLabel, categoryItems } }) => ({
  columns: [text(CATEGORIZE, categoryLabel), { type: 'relationship' }, textAndImage(CATEGORIZE, categoryItems)],
}))

/**
 * Its column is written out without the helpers, and so carries no character limit.
 */
export const ConveyorBeltForm = formWith(({ conveyorBelt }) => ({
  columns: [{ title: conveyorBelt.itemsColHeader, type: 'textAndImage' }],
  sort: true,
}))

export const CrosswordForm = formWith(({ crossword: { clueColHeader, wordColHeader } }) => ({
  columns: [textAndImage(CROSSWORD, clueColHeader), text(CROSSWORD, wordColHeader)],
  widths: ['65%', '35%'],
}))

export const FlashCardForm = formWith(({ flashCards: { frontColHeader, backColHeader } }) => ({
  columns: [textAndImage(FLASH_CARD, frontColHeader), textAndImage(FLASH_CARD, backColHeader)],
}))

export const MatchingForm = formWith(({ matching: { itemColHeader, matchColHeader } }) => ({
  columns: [textAndImage(MATCHING, itemColHeader), textAndImage(MATCHING, matchColHeader)],
}))

export const SequencingForm = formWith(({ sequencing }) => ({
  columns: [textAndImage(SEQUENCING, sequencing.itemColHeader)],
}))

export const WordJumbleForm = formWith(({ wordJumble: { clueColHeader, wordColHeader } }) => ({
  columns: [textAndImage(WORD_JUMBLE, clueColHeader), text(WORD_JUMBLE, wordColHeader)],
  widths: ['65%', '35%'],
}))

export const WordSearchForm = formWith(({ wordSearch }) => ({
  columns: [text(WORD_SEARCH, wordSearch.wordColHeader)],
}))
