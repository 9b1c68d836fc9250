/*
 * Defines the shapes of the records that reports work with, each built from its field types and a
 * name under "ui-report". Schools and courses share one field list, so a field added to it reaches
 * both.
 */
import { build } from '#foundation/records/Schema.ts'

const named = { id: String, name: String }

const personSchema = build({ firstName: String, lastName: String }, 'ui-report.personSchema')

export const schoolSchema = build(named, 'ui-report.schoolSchema')
export const slimCourseSchema = build(named, 'ui-report.slimCourseSchema')

/**
 * The staff are nested persons, which carry names but no id.
 */
export const slimSectionSchema = build(
  { id: String, title: String, displayName: String, code: String, staff: [personSchema] },
  'ui-report.slimSectionSchema',
)

export const teacherSchema = build(
  {
    id: String,
    firstName: String,
    lastName: String,
    lastModifiedDate: Number,
    userName: String,
    namesakeLogin: String,
    sisGenerated: Boolean,
  },
  'ui-report.teacher',
)

export const itemAnalysisSummarySchema = build(
  { id: String, sortSeq: Number, type: String, text: String, hasCorrectAnswer: Boolean },
  'ui-report.itemAnalysisSummarySchema',
)
