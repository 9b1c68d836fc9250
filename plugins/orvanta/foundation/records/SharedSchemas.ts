/*
 * Declares the records that lists, searches, drive items and help items share. Each `build` gives
 * a function that reads a source into a record, with an `optimize` that leaves out what is empty.
 * Small schemas serve as field kinds in the larger ones, so they must be declared before them.
 */
import { build, IdSchema, type RecordOf } from './Schema.ts'

export { IdSchema }

/**
 * `extend` returns only the joined fields, not a schema, so its result has to go through `build`
 * again.
 */
export const AuditableSchema = build(
  IdSchema.extend({
    createdBy: String,
    createdOn: Number,
    lastUpdatedBy: String,
    lastUpdatedOn: Number,
  }),
)

/** The name under which the older screens know the same record. */
export const AuditableSchemaDefinition = AuditableSchema

/** A reference code: a grade level, an education level, a region and the like. */
export const RefcodeTypeSchema = build({ id: String, name: String })
export const LanguageSchema = RefcodeTypeSchema
export const IdNameSchema = RefcodeTypeSchema

/**
 * `title` is read first and `name` is used when it is empty, so a record that was already read,
 * such as { name: 'Maths' }, can be read again.
 */
export const SubjectSchema = build({ id: String, name: { type: String, map: 'title' } })
export const StandardItemSchema = build({ id: String, code: String, standardText: String })
export const ThumbnailResourceSchema = build({ id: String })

export const BaseSchema = build({ infoMsgKeys: [String], infoMsgs: [String], data: Object })

export const ListSchema = build(
  BaseSchema.extend({
    totalPages: Number,
    totalElements: Number,
    currentPageNumber: Number,
    lastPage: Boolean,
    hasPreviousPage: Boolean,
    hasNextPage: Boolean,
    firstPage: Boolean,
  }),
)

/**
 * `Array` passes a value on as it came, where `[String]` converts each entry and wraps a lone one
 * in a list. The defaults are copied for each record, so filling one list leaves the others empty.
 */
export const PagedResultSchema = build({
  currentPageNumber: Number,
  data: Array,
  firstPage: Boolean,
  hasNextPage: Boolean,
  infoMsgKeys: { type: Array, default: [] },
  infoMsgs: { type: Array, default: [] },
  lastPage: Boolean,
  totalElements: Number,
  totalPages: Number,
})

/** The paging and sorting part of a search request. */
export const SearchSchema = build({
  totalElements: Number,
  pageSize: Number,
  pageNumber: Number,
  searchString: String,
  sortDirection: String,
  sortField: String,
})

/**
 * A plain object, not a schema, so that it can be spread into both item schemas; a later part that
 * repeats a field name would replace the field here.
 */
const ITEM_START = {
  id: { type: String, map: 'categoryObjectId' },
  description: String,
  isProtected: Boolean,
  revoked: Boolean,
  productId: Number,
  price: Number,
  gradeLevels: [RefcodeTypeSchema],
}

const ITEM_CATALOGUE = {
  educationLevels: [RefcodeTypeSchema],
  language: RefcodeTypeSchema,
  regions: [RefcodeTypeSchema],
  learningStandardItems: [StandardItemSchema],
  name: { type: String, map: 'title' },
  objectId: String,
  objectType: String,
  subject: SubjectSchema,
  tags: String,
}

const ITEM_END = {
  duration: Number,
  authorAndOwner: Boolean,
  protectedObject: Boolean,
  featured: Boolean,
  lba: Boolean,
  thumbnailResource: ThumbnailResourceSchema,
  thumbnailResourceUrl: String,
}

/** An item of the drive's lists, of any object type. */
export const ResourceItemSchema = build({
  ...ITEM_START,
  hasAssessment: Boolean,
  ...ITEM_CATALOGUE,
  lastUpdatedOn: Number,
  ...ITEM_END,
})

/** The same item as the older screens know it. */
export const ContentItemSchema = build({
  ...ITEM_START,
  ...ITEM_CATALOGUE,
  lastModifiedOn: Number,
  ...ITEM_END,
})

export const HelpItemSchema = build({
  id: String,
  sortSeq: Number,
  keyword: String,
  context: String,
  description: String,
  metadata: String,
  text: String,
  url: String,
})

export type HelpItem = RecordOf<typeof HelpItemSchema>
