export type ThemeMode = 'THEME' | 'LIBRARY' | 'CUSTOM'

/** The settings of an activity. A game may keep keys of its own here; every conversion passes them on. */
export interface ActivityBlob {
  themeMode?: ThemeMode
  libraryBackground?: string | null
  numberOfItemsToUse?: number
  randomizeItems?: boolean
  pelmanismMode?: string
  timelineMode?: string
  /** The language of the page on which its words were written. */
  writtenIn?: string
  /** What cells hold besides text and picture: a column's k-th entry belongs to its k-th item. */
  extendedContent?: { ordinal: number; items: Record<string, unknown>[] }[]
  [key: string]: unknown
}

/** What all three forms of an activity hold alike. */
interface ActivityProperties {
  id?: string
  name?: string
  description?: string | null
  subject?: unknown
  gradeLevels?: unknown
  language?: unknown
  regions?: unknown
  learningStandardItems?: unknown
  tags?: unknown
  thumbnailResource?: { id?: string } | null
  objectType?: string
  deleted?: boolean
  categoryObjectId?: string
  version?: number
}

export interface ActivityItemRecord {
  learningActivityId?: string
  /** The row, from 0. */
  sortSeq: number
  columnNumber: number
  text: string
  resourceId: string
}

/** An activity as the server and an activity's file keep it. */
export interface LearningActivityRecord extends ActivityProperties {
  activityType?: string
  activityItemDTOs?: ActivityItemRecord[]
  theme?: string
  /** The blob, as JSON. */
  metadata?: string | null
  backgroundResourceId?: string | null
  parentCategoryObjectId?: string
  lastModifiedOn?: number | string
  learningActivityCreatedOn?: number | string
}

export interface ActivityItem {
  /** The row. */
  ordinal: number
  text?: string | null
  /** A resource id; after `addImageUrls`, an address. */
  image?: string | null
}

export interface ActivityColumn<Item = ActivityItem> {
  ordinal: number
  items: Item[]
}

interface DecodedProperties extends ActivityProperties {
  type?: string
  lastUpdatedOn?: number | string
  createdOn?: number | string
}

/** An activity as it is played: its table by columns. */
export interface LearningActivityDocument extends DecodedProperties {
  theme?: string | null
  blob?: ActivityBlob
  content?: ActivityColumn[]
  backgroundResourceId?: string | null
  /** Given by a page that knows the activity's picture already. */
  backgroundUrl?: string
}

export interface DatasetCell {
  text?: string | null
  image?: string | null
  [field: string]: unknown
}

export interface BuilderBlob extends ActivityBlob {
  /** Rows of cells. A row may be shorter than the others. */
  content?: DatasetCell[][]
  theme?: string | null
  customBackground?: string | null
}

/** An activity as it is edited: its table by rows, in the blob with all else that a form changes. */
export interface LearningActivityBuilderForm extends DecodedProperties {
  blob?: BuilderBlob
}

/** Why an activity can't be played yet. The message names the row; `row` and `column` count from 0. */
export interface ActivityProblem {
  message: string
  row?: number
  column?: number
}
