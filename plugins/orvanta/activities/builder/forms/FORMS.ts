import { type ComponentType, lazy } from 'react'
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

/** The form of each game, fetched when it is first shown. */
const FORMS: Partial<Record<GameType, FormEntry>> = {
  CONVEYOR_BELT: { Form: lazy(() => import('../../games/conveyor-belt/ConveyorBeltForm.tsx')), randomizeItems: true },
  FLASH_CARD: { Form: lazy(() => import('../../games/flashcards/FlashCardForm.tsx')) },
  MATCHING: { Form: lazy(() => import('../../games/matching/MatchingForm.tsx')) },
}

export const findForm = (type?: string): FormEntry | undefined => rowOfType(FORMS, type)

/** The highest number of items that the table and the game allow. */
export function mostItemsOf(type: string | undefined, blob: BuilderBlob): number {
  const limits = rowOfType<{ ROWS?: { MAX: number } }>(ACTIVITY_CONSTANTS.GAMES, type)
  const rows = listBegunRows(blob, findForm(type)?.hasRelationship ? [0, 2, 3] : [0, 1])
  return Math.min(rows.length, limits?.ROWS?.MAX ?? rows.length)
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
