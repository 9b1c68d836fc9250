/*
 * Adds to the general drive calls those that build a course out of units and resources. Answers
 * about courses and units are shaped by the nested schemas here, so that the builder gets members
 * of one kind.
 */
import { DriveCategorySchema } from '#drive/services/DriveCategorySchema.ts'
import { DriveItemService } from '#drive/services/DriveItemService.ts'
import { build } from '#foundation/records/Schema.ts'
import { ContentItemSchema } from '#foundation/records/SharedSchemas.ts'
import { post } from '#foundation/rest/post.ts'
import { createIn, toAttachRequest } from '../packs/LearningPackService.ts'
import type { Member } from '../packs/packRecords.ts'

export const UnitSchema = build(
  ContentItemSchema.extend({
    objectType: { type: String, default: 'UNIT' },
    sortSeq: Number,
    resources: [ContentItemSchema],
  }),
)

/**
 * Each entry of `units` is read by `UnitSchema`, and its resources in turn by `ContentItemSchema`.
 */
export const CourseSchema = build(
  DriveCategorySchema.extend({ objectType: { type: String, default: 'COURSE' }, units: [UnitSchema] }),
)

/**
 * Called once per depth, this gives two functions that differ only in the address they post to,
 * such as `/course/deep/copy/unit`.
 */
const copyUnit =
  (depth: 'shallow' | 'deep') =>
  async (courseId: string, unitId: string, sortSeq: number): Promise<Member> => {
    const request = { objectType: 'UNIT', ...toAttachRequest(courseId, unitId, sortSeq) }
    return UnitSchema(await post(`/course/${depth}/copy/unit`, request), true)
  }

/** Courses, their units, and what those hold. */
export const CourseService = {
  ...DriveItemService,
  fetchCourseDetail: async (id: string): Promise<Member> =>
    CourseSchema(await DriveItemService.getItemDetail(id), true),
  createCourse: (course: Member, folderId?: string) => createIn('/course/create', CourseSchema, course, folderId),
  // The course takes the place that a folder has when a course is created.
  createUnit: (unit: Member & { duration: number; sortSeq: number }, courseId: string) =>
    createIn('/unit/create', UnitSchema, unit, courseId),
  // Unlike the copied units, the answer is returned as it comes, without a schema.
  addResourceToUnit: (unitId: string, itemId: string, sortSeq: number) =>
    post<Member>('/unit/attach/learningobject', toAttachRequest(unitId, itemId, sortSeq)),
  addUnitToCourse: copyUnit('shallow'),
  addExternalUnitToCourse: copyUnit('deep'),
}
