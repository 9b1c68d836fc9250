import type { Entry, Reader } from './Entry.ts'

/** What somebody may do with an entry. */
export interface Rights {
  read: boolean
  /** Reads correct answers and teacher notes too. */
  answers: boolean
  edit: boolean
  copy: boolean
  /** Shares, protects and publishes. */
  share: boolean
  /** Moves and deletes. */
  move: boolean
}

export type Right = keyof Rights

export const NO_RIGHTS: Readonly<Rights> = {
  read: false,
  answers: false,
  edit: false,
  copy: false,
  share: false,
  move: false,
}

/**
 * A ground for reading. It is asked about the entry and about every folder, pack or assignment that holds it, and
 * answers nothing, or what it gives beside reading: `{}` is reading alone.
 */
export type Grant = (
  reader: Reader,
  entry: Entry,
) => Partial<Pick<Rights, 'copy' | 'answers' | 'edit'>> | undefined | false
