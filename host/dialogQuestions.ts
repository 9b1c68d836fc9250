import type { FileFilter } from './types.ts'

/** What a dialog page shows, and what the user answers. */
export type DialogQuestion = MessageQuestion | FileQuestion

export interface MessageQuestion {
  type: 'message'
  title: string
  message: string
  buttons: string[]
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

/** The service that a dialog page calls. */
export interface DialogService {
  question(): DialogQuestion
  /** The folder's files that the filters let through, and its folders. */
  list(folder: string): Promise<FolderContents>
  /** The index of a button, or a path. */
  answer(value: number | string): void
}

export const dialogTexts = {
  open: 'Open',
  save: 'Save',
  cancel: 'Cancel',
  ok: 'OK',
  chooseFolder: 'Choose this folder',
  fileName: 'File name',
  home: 'Home',
  desktop: 'Desktop',
  documents: 'Documents',
  downloads: 'Downloads',
  computer: 'Computer',
  upwards: 'One folder up',
  empty: 'Nothing to choose here',
  unreadable: 'This folder can’t be opened. Choose another one.',
  replaces: 'A file with this name is here already. Saving replaces it.',
}

export type DialogTexts = typeof dialogTexts
