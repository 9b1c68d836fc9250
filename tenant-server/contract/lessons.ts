/** The board of whoever presents a lesson. Each preview of a lesson has one of its own name. */
export const CLASS_BOARD = 'class'

/** What pages that present or preview a lesson say beside each change. */
export interface SentFromBoard {
  board: string
  /** Whether it is for this class or preview only, and changes nothing in the lesson. */
  played: boolean
}

/** How the server names a board to all pages of a lesson: others may have given theirs the same name. */
export const boardAddress = (accountId: string, board: string) => `${accountId}/${board}`

/** A page that edits a lesson, and loads it again. */
export interface EditingPage {
  /** By which it signs its messages. */
  signature: string
  /** The earliest revision on which one of its messages may have been based that it has no answer to. */
  seen: number
}
