/*
 * Turns stored assessments and sections into the shape that the pages read, filling in from the
 * schema what a record leaves out. Stored values are spread after the defaults and so win over
 * them. readWholeAssessment joins the assessment's own data to its sections, and readWholeSection
 * joins a section to its questions.
 */
import type { Assessment } from '#assessment/model/Assessment.ts'
import { AssessmentSectionSchema } from '#assessment/model/AssessmentSchema.ts'
import type { AssessmentSection } from '#assessment/model/AssessmentSection.ts'
import { DEFAULT_ASSESSMENT_TYPE_ID } from '#foundation/constants/QUESTION_CODES.ts'
import type { Store } from '../../store/Store.ts'
import type { Reader } from '../drive/core/Entry.ts'
import { propertiesToWire } from '../drive/core/properties.ts'
import { toWire } from '../drive/core/toWire.ts'
import { listQuestions } from './questionRecords.ts'
import { countQuestions, listSections, type StoredAssessment, type StoredSection } from './records.ts'
import { mayUseQuestions, type OpenAssessment } from './rights.ts'

/**
 * What the schema makes of an empty section serves as the defaults; the three names taken out here
 * would otherwise turn up on the assessment.
 */
const { sortSeq: _, description: __, leveled: ___, ...FLAG_DEFAULTS } = AssessmentSectionSchema.optimize({})

/** What an assessment keeps itself, with the defaults. */
export function settingsToWire({ content: { title: _, properties: __, ...settings } }: StoredAssessment) {
  return { ...FLAG_DEFAULTS, allowedTime: 0, assessmentType: { id: DEFAULT_ASSESSMENT_TYPE_ID }, ...settings }
}

/** An assessment without its sections. */
export function assessmentToWire(reader: Reader, { entry, assessment }: OpenAssessment) {
  const { id, lessonId, content } = assessment
  const title = content.title ?? entry.name
  // With a lessonId the properties come from the assessment's own content, otherwise from the
  // drive entry. Either way the id, title and name set below replace those that came along.
  const own = lessonId ? { ...propertiesToWire(reader.db, content.properties ?? {}), lessonId } : toWire(reader, entry)
  return {
    ...own,
    ...settingsToWire(assessment),
    isDeliveryChosen: content.showFeedback !== undefined,
    id,
    title,
    name: title,
    isProtected: entry.protected,
    editAccess: mayUseQuestions(reader, entry, 'edit'),
    questionCount: countQuestions(reader.db, id),
  }
}

/** The whole assessment with all its answers, or with one section alone. The caller has asked for the right. */
export function readWholeAssessment(reader: Reader, open: OpenAssessment, sectionId?: string): Assessment {
  // Without a sectionId a section is compared with its own id and stays; an id that isn't in this
  // assessment gives an empty list, not an error.
  const assessmentSections = listSections(reader.db, open.assessmentId)
    .filter(({ id }) => id === (sectionId ?? id))
    .map((one) => readWholeSection(reader.db, one))
  // Where the record has nothing, the drive says null.
  return { ...assessmentToWire(reader, open), assessmentSections } as Assessment
}

/**
 * The record's columns come after its content and win over it. A cardId of null becomes undefined,
 * which JSON leaves out.
 */
export function sectionToWire({ content, cardId, ...section }: StoredSection) {
  return {
    ...AssessmentSectionSchema.optimize(content),
    levels: content.levels ?? [],
    ...section,
    cardId: cardId ?? undefined,
  }
}

export function readWholeSection(db: Store, section: StoredSection): AssessmentSection {
  const activities = listQuestions(db, { assessmentSectionId: section.id })
  return {
    ...(sectionToWire(section) as Omit<AssessmentSection, 'activities'>),
    activities,
    questionCount: activities.length,
  }
}
