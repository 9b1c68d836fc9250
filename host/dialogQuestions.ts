import strings from '#nls/strings.json'
import type { FileFilter } from './types.ts'

/** What a dialog page shows, and what the user answers. */
export type DialogQuestion = MessageQuestion | NoticeQuestion | FileQuestion

export interface MessageQuestion {
  type: 'message'
  title: string
  message: string
  buttons: string[]
  act?: number
  closeText: string
  isUnasked?: boolean
}

export interface NoticeQuestion {
  type: 'notice'
  title: string
  message: string
}

export interface FileQuestion {
  type: 'openFile' | 'saveFile' | 'openFolder'
  title: string
  /** Where the user begins to look. */
  folder: string
  fileName: string
  filters: FileFilter[]
  places: Place[]
  texts: DialogTexts
}

export interface Place {
  name: string
  path: string
}

export interface FolderContents {
  path: string
  parent: string | undefined
  entries: FolderEntry[]
}

export interface FolderEntry {
  name: string
  path: string
  isFolder: boolean
}

/** A file or a folder that the user has named. */
export interface NewFile {
  path: string
  /** Why it can't be made, in words for the user. */
  refusal?: string
  isThere: boolean
}

/** The service that a dialog page calls. */
export interface DialogService {
  question(): DialogQuestion
  /** The folder's files that the filters let through, and its folders. */
  list(folder: string): Promise<FolderContents>
  /** What would be saved under the name that was typed. */
  describe(folder: string, name: string): Promise<NewFile>
  makeFolder(parent: string, name: string): Promise<NewFile>
  /** The index of a button, or a path. */
  answer(value: number | string): void
}

export const dialogTexts = strings.components.dialog

export type DialogTexts = typeof dialogTexts
