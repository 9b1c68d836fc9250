/*
 * Turns an activity document into the record that is stored, and back. Writing flattens the
 * columns into one list of items, each with its row and column number; reading gathers that list
 * into columns again and parses the metadata text back into the blob. decodeFromDBInitial gives
 * the document with its stored version, and decodeFromDB then brings one of version 0 up to
 * version 1, in place.
 */
import { cutTowers } from '#foundation/richText/cutTowers.ts'
import { endWords } from '#foundation/richText/endlessWords.ts'
import { isPlainObject } from '#foundation/utils/isPlainObject.ts'
import { ACTIVITY_CONSTANTS } from '../ACTIVITY_CONSTANTS.ts'
import { ACTIVITY_LIBRARY } from '../assets/ACTIVITY_LIBRARY.ts'
import type {
  ActivityBlob,
  ActivityColumn,
  ActivityItemRecord,
  LearningActivityDocument,
  LearningActivityRecord,
} from './LearningActivity.ts'

const { ROWS, COLUMNS } = ACTIVITY_CONSTANTS.TABLE

export function encodeToDB(document?: LearningActivityDocument | null): LearningActivityRecord {
  if (!document) return {}
  // The item in row 3 of column 1 is stored with sortSeq 3 and columnNumber 1, from which
  // toColumns can put it back.
  const activityItemDTOs = (document.content ?? []).flatMap((column) =>
    column.items.map((item) => ({
      learningActivityId: document.id,
      sortSeq: item.ordinal,
      columnNumber: column.ordinal,
      text: item.text || '',
      resourceId: item.image || '',
    })),
  )
  return {
    ...sharedFields(document),
    name: document.name || 'untitled',
    activityType: document.type,
    activityItemDTOs,
    theme: document.theme || 'BLUE',
    metadata: document.blob && JSON.stringify(document.blob),
    objectType: document.objectType || 'LEARNINGACTIVITY',
  }
}

export function decodeFromDB(record?: LearningActivityRecord | null): LearningActivityDocument {
  const document = decodeFromDBInitial(record)
  // A record without a version counts as 0 and is upgraded. No record at all gives a document
  // without a version, which stays empty.
  if (document.version === 0) updateDataToVersion1(document)
  return document
}

export function decodeFromDBInitial(record?: LearningActivityRecord | null): LearningActivityDocument {
  if (!record) return {}
  return {
    ...sharedFields(record),
    name: record.name,
    objectType: record.objectType,
    deleted: record.deleted,
    categoryObjectId: record.categoryObjectId,
    type: record.activityType,
    theme: record.theme,
    blob: readBlob(record.metadata),
    content: toColumns(record.activityItemDTOs ?? []),
    version: record.version ?? 0,
    lastUpdatedOn: record.lastModifiedOn,
    createdOn: record.learningActivityCreatedOn,
  }
}

/** In version 0 a theme could stand for a picture, and an own picture could go with any theme. */
export function updateDataToVersion1(document: LearningActivityDocument): void {
  const mode = document.blob?.themeMode ?? 'THEME'
  // Looked up before the theme is set to BLUE below. A missing mode counts as THEME; if its theme
  // has no picture, only the version changes. CUSTOM keeps its blob and ends as BLUE.
  const libraryBackground = mode === 'THEME' ? findPreviousBackground(document.theme) : undefined
  if (libraryBackground) document.blob = { ...document.blob, themeMode: 'LIBRARY', libraryBackground }
  if (libraryBackground || mode === 'CUSTOM') document.theme = 'BLUE'
  document.version = 1
}

/** The library picture that replaces a theme of version 0. */
export function findPreviousBackground(theme?: string | null): string | undefined {
  return ACTIVITY_LIBRARY.PREVIOUS_THEME_BACKGROUNDS.find(({ value }) => value === theme)?.libraryId
}

function sharedFields(source: LearningActivityDocument | LearningActivityRecord) {
  const { id, description, subject, gradeLevels, language, regions, learningStandardItems, tags } = source
  const { backgroundResourceId, thumbnailResource } = source
  const properties = { description, subject, gradeLevels, language, regions, learningStandardItems, tags }
  return { id, ...properties, backgroundResourceId, thumbnailResource }
}

function readBlob(metadata?: string | null): ActivityBlob {
  // Missing or empty metadata gives an empty blob, and so does JSON such as a bare number.
  const blob: unknown = metadata ? JSON.parse(metadata) : {}
  return isPlainObject(blob) ? blob : {}
}

function toColumns(stored: ActivityItemRecord[]): ActivityColumn[] {
  const records = stored.filter(({ sortSeq, columnNumber }) => !(sortSeq >= ROWS || columnNumber >= COLUMNS))
  // Begins at 0, so that no records still give one empty column. Records in column 1 alone give
  // two columns, the first one empty.
  const lastColumn = records.reduce((last, { columnNumber }) => Math.max(last, columnNumber), 0)
  return Array.from({ length: lastColumn + 1 }, (_, ordinal) => {
    const items = records
      .filter(({ columnNumber }) => columnNumber === ordinal)
      // No game takes a word without end, and a builder's page would stand still for minutes over hundreds of them.
      .map(({ sortSeq, text, resourceId }) => ({
        ordinal: sortSeq,
        text: text && endWords(cutTowers(text)),
        image: resourceId,
      }))
    // The builder and the checks know one item for each cell, and a game would play them all.
    const cells = new Map(items.map((item) => [item.ordinal, item]))
    // Of two records for one cell the later one stays, as the Map overwrites by row. Sorting frees
    // the result from the order in which the records came.
    return { ordinal, items: [...cells.values()].sort((one, other) => one.ordinal - other.ordinal) }
  })
}
