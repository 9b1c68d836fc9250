// Kept for its names: nothing in the product uses this file.

import type { AssessmentProperties } from '../Assessment.ts'
import * as panelModels from './panelModels.ts'
import {
  levelIdOf,
  processTreeAssessmentProps,
  processTreeAssessmentSectionQuestions,
  processTreeAssessmentSections,
} from './treeNodes.ts'

type SectionNode = ReturnType<typeof processTreeAssessmentSections>

/** Makes the tree nodes and panel models of the older screens. Ask for an assessment's tree first. */
export const AssessmentPropertyProcessors = {
  processTreeAssessmentProps,
  processTreeAssessmentSections,
  processTreeAssessmentSectionQuestions,
  ...panelModels,

  prepItemsForReorder: (sections: readonly SectionNode[]) =>
    sections.flatMap(({ id: assessmentSectionId, items }) =>
      items.map(({ id, showLevel, activityLevel }, sortSeq) => ({
        assessmentSectionId,
        id,
        levelId: showLevel ? levelIdOf(activityLevel) : null,
        sortSeq,
      })),
    ),

  prepSectionsForReorder: (sections: readonly SectionNode[]) => sections.map(({ id }, sortSeq) => ({ id, sortSeq })),

  prepLBAPropsForSave(properties: AssessmentProperties & { lessonId?: string; itemType?: string }) {
    const { assessmentType, itemType, lessonId, title } = properties
    const empty = { assessmentSections: [], gradeLevels: [], scored: false }
    return { ...empty, assessmentType, itemDetail: { lessonId }, itemType, lessonId, title }
  },
}
