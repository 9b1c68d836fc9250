import { build, IdSchema, type RecordOf } from './Schema.ts'

export { IdSchema }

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

/** An item of the drive's lists, of any object type. */
export const ResourceItemSchema = build({
  id: { type: String, map: 'categoryObjectId' },
  description: String,
  isProtected: Boolean,
  revoked: Boolean,
  productId: Number,
  price: Number,
  gradeLevels: [RefcodeTypeSchema],
  hasAssessment: Boolean,
  educationLevels: [RefcodeTypeSchema],
  language: RefcodeTypeSchema,
  regions: [RefcodeTypeSchema],
  learningStandardItems: [StandardItemSchema],
  name: { type: String, map: 'title' },
  objectId: String,
  objectType: String,
  subject: SubjectSchema,
  tags: String,
  lastUpdatedOn: Number,
  duration: Number,
  authorAndOwner: Boolean,
  protectedObject: Boolean,
  featured: Boolean,
  lba: Boolean,
  thumbnailResource: ThumbnailResourceSchema,
  thumbnailResourceUrl: String,
})

/** The older screens' resource item: its date of change is `lastModifiedOn`, and it knows no `hasAssessment`. */
export const ContentItemSchema = build({
  id: { type: String, map: 'categoryObjectId' },
  description: String,
  isProtected: Boolean,
  revoked: Boolean,
  productId: Number,
  price: Number,
  gradeLevels: [IdNameSchema],
  educationLevels: [IdNameSchema],
  language: IdNameSchema,
  regions: [IdNameSchema],
  learningStandardItems: [StandardItemSchema],
  name: { type: String, map: 'title' },
  objectId: String,
  objectType: String,
  subject: SubjectSchema,
  tags: String,
  lastModifiedOn: Number,
  duration: Number,
  authorAndOwner: Boolean,
  protectedObject: Boolean,
  featured: Boolean,
  lba: Boolean,
  thumbnailResource: ThumbnailResourceSchema,
  thumbnailResourceUrl: String,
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

export type Refcode = RecordOf<typeof RefcodeTypeSchema>
export type ResourceItem = RecordOf<typeof ResourceItemSchema>
export type ContentItem = RecordOf<typeof ContentItemSchema>
export type HelpItem = RecordOf<typeof HelpItemSchema>
