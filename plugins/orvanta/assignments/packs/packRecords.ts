/*
 * Describes packs and the nodes of their tree as schemas, and the members and attach requests as
 * plain types. A tree node's items are built from the same fields but have no items of their own,
 * so the tree schema is two levels deep.
 */
import { DriveCategorySchema } from '#drive/services/DriveCategorySchema.ts'
import { build } from '#foundation/records/Schema.ts'

export const LearningPackSchema = build(
  DriveCategorySchema.extend({
    objectType: { type: String, default: 'LEARNING_PACK' },
    resources: [DriveCategorySchema],
  }),
)

export const TreeNodeSchema = build({
  id: String,
  text: { type: String, map: 'name' },
  spriteCssClass: String,
  expanded: { type: Boolean, default: false },
})

const NODE = TreeNodeSchema.extend({ objectType: String, childrenLabel: String })

export const PackTreeNodeSchema = build({ ...NODE, items: [build(NODE)] })

/** A pack, course or unit, or something that one of them holds. */
export interface Member {
  id?: string
  name?: string
  objectType?: string
  /** The original lies elsewhere. */
  isLink?: boolean
  sharedCategoryId?: string
  drivePath?: { id: string; name?: string; objectType?: string }[]
  resources?: Member[]
  units?: Member[]
}

export interface AttachRequest {
  sourceCategoryObjectId: string
  destinationCategoryObjectId: string
  sortSeq: number
}

/**
 * Each field is optional, so the type alone doesn't tell a refusal from a success.
 */
export type AttachResult = Member & { errorDTO?: { errorMsgKeys: string[] }; driveEntrySlimDetailsDTO?: Member }
