/*
 * Decides of what kind an attachment is, and which icon, name and tint belong to that kind. A file
 * name, a drive item's type and an attachment record each have a function of their own that leads
 * to a kind; icons and the checks for pictures and media go through `kindOf`. Whatever isn't
 * recognised still gets a kind from the table, so that a lookup in `ATTACHMENT_DATA` finds an
 * entry.
 */
import { isOfKind } from '#drive/services/componentTypes.ts'
import { namesOf } from '#foundation/constants/namesOf.ts'
import type { Lang } from '#strings/root.ts'
import {
  ATTACHMENT_FILE_DATA,
  ATTACHMENT_KINDS,
  type AttachmentKind,
  kindOfFileName,
  kindOfFileType,
} from '#tenant-server/contract/feed.ts'
import type { Attachment } from '../model/feedRecords.ts'

export const ATTACHMENT_TYPES = ATTACHMENT_KINDS

export const ATTACHMENT_STATUSES = namesOf(
  'UPLOADING',
  'UPLOAD_COMPLETE',
  'UPLOAD_FAILED',
  'UPLOAD_FAILED_FILE_TOO_LARGE',
  'ADD_TO_RESOURCES_COMPLETE',
  'POSTED',
)

interface KindData {
  icon: string
  /**
   * A key into the language texts, not the text itself, so a key without a text fails the type
   * check.
   */
  name: keyof Lang['feedAttachment']['attachmentListItemDisplayText']
  /** The class of its colour. */
  tint?: string
}

/**
 * `kind('lesson', 'resource-icon-lesson', 'lesson')` gives the icon `p-icon-resource-icon-lesson`
 * and the tint `k-lesson`. Without a tint the field stays undefined instead of becoming
 * `k-undefined`.
 */
const kind = (name: KindData['name'], icon: string, tint?: string): KindData => ({
  name,
  icon: `p-icon-${icon}`,
  tint: tint && `k-${tint}`,
})

/**
 * The `Record` type demands an entry for each kind. An assessment or assignment looks the same as
 * its tracker, and LOADING serves as the icon while an upload runs.
 */
export const ATTACHMENT_DATA: Record<AttachmentKind, KindData> = {
  ASSESSMENT: kind('assessment', 'resource-icon-assessment', 'assessment'),
  ASSESSMENT_TRACKER: kind('assessment', 'resource-icon-assessment', 'assessment'),
  ASSIGNMENT: kind('assignment', 'edit', 'poll'),
  ASSIGNMENT_TRACKER: kind('assignment', 'edit', 'poll'),
  AUDIO: kind('audio', 'volume-up'),
  FILE: kind('file', 'file-text'),
  FLIPCHART: kind('flipChart', 'flipchart'),
  IMAGE: kind('image', 'photo'),
  LEARNINGACTIVITY: kind('activity', 'puzzle-piece', 'activity'),
  LESSON: kind('lesson', 'resource-icon-lesson', 'lesson'),
  LOADING: kind('loading', 'spinner'),
  PDF: kind('pdf', 'file-pdf-o'),
  POLL_CARD: kind('poll', 'poll', 'poll'),
  POWERPOINT: kind('powerPoint', 'whiteboard'),
  SPREADSHEET: kind('spreadsheet', 'table'),
  UNKNOWN: kind('unknown', 'no-image-icon'),
  URL: kind('link', 'chain'),
  VIDEO: kind('video', 'film'),
  WORD: kind('word', 'file-text'),
}

/** No file is one of our own lessons or assessments, whatever it is called. */
export function fileToObjectType(fileName = ''): AttachmentKind {
  return kindOfFileName(fileName) ?? ATTACHMENT_TYPES.UNKNOWN
}

/** The kind of an item of the drive. */
export function kindOfObjectType(objectType = ''): AttachmentKind {
  // Our own kinds are asked about before the file types. An item that neither knows is a plain
  // FILE here, whereas an unrecognised file name gives UNKNOWN.
  if (isOfKind(objectType, 'LEARNING_ACTIVITY')) return ATTACHMENT_TYPES.LEARNINGACTIVITY
  return isOfKind(objectType, 'LESSON')
    ? ATTACHMENT_TYPES.LESSON
    : (kindOfFileType(objectType) ?? ATTACHMENT_TYPES.FILE)
}

export function kindOf({ type = '', fileName, title }: Partial<Attachment>): AttachmentKind {
  // FILE says too little, so the name decides: a recognised one gives its own kind, any other
  // UNKNOWN. `||` lets the title step in for an empty file name as well as for a missing one.
  if (type === ATTACHMENT_TYPES.FILE) return fileToObjectType(fileName || title)
  // `Object.hasOwn` leaves out what objects inherit; with `in`, a type such as `toString` would
  // pass as a kind.
  return Object.hasOwn(ATTACHMENT_DATA, type) ? (type as AttachmentKind) : ATTACHMENT_TYPES.UNKNOWN
}

export const isImage = (attachment: Partial<Attachment>): boolean => kindOf(attachment) === ATTACHMENT_TYPES.IMAGE

/** It opens in its place. */
export const isMedia = (attachment: Partial<Attachment>): boolean =>
  ['IMAGE', 'VIDEO', 'AUDIO'].includes(kindOf(attachment))

export const getTypeIcon = (attachment: Partial<Attachment>): string => ATTACHMENT_DATA[kindOf(attachment)].icon

/**
 * Both failures count, the general one and that of a file that is too large. A new failure status
 * has to be added here too.
 */
export function hasFailed({ status }: Attachment): boolean {
  return status === ATTACHMENT_STATUSES.UPLOAD_FAILED || status === ATTACHMENT_STATUSES.UPLOAD_FAILED_FILE_TOO_LARGE
}

/** @public */
export const AttachmentConst = {
  ATTACHMENT_TYPES,
  ATTACHMENT_DATA,
  ATTACHMENT_STATUSES,
  ATTACHMENT_FILE_DATA,
  fileToObjectType,
}
