import type { ComponentType } from 'react'
import { lazyPart } from '#foundation/routing/lazyPart.ts'
import { ACTIVITY_CONSTANTS, type GameType } from '../../ACTIVITY_CONSTANTS.ts'
import { listBegunRows } from '../../document/checkRows.ts'
import { rowOfType } from '../../document/gameTypes.ts'
import type { BuilderBlob } from '../../document/LearningActivity.ts'
import type { FormProps } from './TemplateForm.tsx'

export interface FormEntry {
  Form: ComponentType<FormProps>
  /** Where the teacher has no choice: false for a game that always plays all its rows. */
  randomizeItems?: boolean
  /** Its second column is a relationship, and stores nothing. */
  hasRelationship?: boolean
}

const tableForm = (name: keyof typeof import('./tableForms.tsx')) =>
  lazyPart(async () => ({ default: (await import('./tableForms.tsx'))[name] }))

/** The form of each game, fetched when it is first shown. */
const FORMS: Partial<Record<GameType, FormEntry>> = {
  CATEGORIZE: {
    Form: tableForm('CategorizeForm'),
    randomizeItems: false,
    hasRelationship: true,
  },
  CONVEYOR_BELT: {
    Form: tableForm('ConveyorBeltForm'),
    randomizeItems: true,
  },
  CROSSWORD: { Form: tableForm('CrosswordForm') },
  FLASH_CARD: { Form: tableForm('FlashCardForm') },
  LABELLED_DIAGRAM: {
    Form: lazyPart(() => import('../../games/labelled-diagram/LabelledDiagramForm.tsx')),
    randomizeItems: false,
  },
  MATCHING: { Form: tableForm('MatchingForm') },
  MISSING_WORDS: { Form: lazyPart(() => import('../../games/missing-words/MissingWordsForm.tsx')) },
  PELMANISM: { Form: lazyPart(() => import('../../games/pelmanism/PelmanismForm.tsx')) },
  SEQUENCING: { Form: tableForm('SequencingForm'), randomizeItems: false },
  TIMELINE: { Form: lazyPart(() => import('../../games/timeline/TimelineForm.tsx')), hasRelationship: true },
  VENN_DIAGRAM: {
    Form: lazyPart(() => import('../../games/venn/VennDiagramForm.tsx')),
    randomizeItems: false,
    hasRelationship: true,
  },
  WORD_JUMBLE: { Form: tableForm('WordJumbleForm') },
  WORD_SEARCH: { Form: tableForm('WordSearchForm') },
}

export const findForm = (type?: string): FormEntry | undefined => rowOfType(FORMS, type)

/** The highest number of items that the table and the game allow. */
export function mostItemsOf(type: string | undefined, blob: BuilderBlob): number {
  const limits = rowOfType<{ ROWS?: { MAX: number } }>(ACTIVITY_CONSTANTS.GAMES, type)
  return Math.min(countRows(type, blob), limits?.ROWS?.MAX ?? Number.POSITIVE_INFINITY)
}

export function countRows(type: string | undefined, blob: BuilderBlob): number {
  return listBegunRows(blob, findForm(type)?.hasRelationship ? [0, 2, 3] : [0, 1]).length
}

/** The blob for another game. Its rows stay, in the columns where that game's form shows them. */
export function convertBlob(blob: BuilderBlob, from: FormEntry | undefined, to: FormEntry | undefined): BuilderBlob {
  const content = blob.content?.map((row) => {
    const cells = from?.hasRelationship ? row.toSpliced(1, 1) : row
    return to?.hasRelationship && cells.length > 1 ? cells.toSpliced(1, 0, {}) : cells
  })
  const wasChosen = from?.randomizeItems === undefined
  return { ...blob, content, randomizeItems: to?.randomizeItems ?? (wasChosen ? blob.randomizeItems : undefined) }
}
