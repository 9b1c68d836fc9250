import { namesOf } from '#foundation/constants/namesOf.ts'

/** The vocabulary of marketplace items. */
export const STOREFRONT_CONSTANTS = {
  FILTER: {
    SUBJECTFILTERTYPE: 'subjects',
    GRADELEVELFILTERTYPE: 'gradeLevels',
    RESOURCEFILTERTYPE: 'resourceTypes',
    /** How many options a group of filters shows before the user asks for all. */
    FILTERQTYDEFAULT: 5,
  },
  THUMBNAIL_GENERATOR: { LESSON: 'GridLessonThumbnail', ASSESSMENT: 'assessment', RUBRIC: 'rubric' },
  /** How an item looks, by its type in lower case. */
  OBJECT_TYPES: {
    lesson: 'lesson',
    assessment: 'assessment',
    doc: 'document',
    docx: 'document',
    ppt: 'powerpoint',
    pptx: 'powerpoint',
    pdf: 'pdf',
    flipchart: 'flipchart',
    mp3: 'audio',
    wav: 'audio',
    learningactivity: 'activity',
    kestrion_flip_chart: 'flipchart',
    learningpack: 'learningpack',
    smart_notebook: 'smart-notebook',
    notebook: 'notebook',
    url: 'web-page',
    html: 'web-page',
    as4a: 'resource-pack',
    as3a: 'resource-pack',
    mp4: 'video-file',
    jpg: 'image',
    jpeg: 'image',
    gif: 'image',
    bmp: 'image',
    png: 'image',
    zip: 'zip',
    three_d_model: 'three-d-model',
    simulation: 'simulation',
    graph_calculator: 'graph-calculator',
    augmented_reality: 'augmented-reality',
    /** No type: what a lesson with an assessment carries besides its own look. */
    hasAssessment: 'has-assessment',
  },
  FILE_TYPE_TITLES: {
    lesson: 'OV Lesson',
    assessment: 'OV Assessment',
    doc: 'Doc',
    docx: 'Docx',
    ppt: 'Ppt',
    pptx: 'Pptx',
    pdf: 'Pdf',
    zip: 'Archive',
    flipchart: 'Flipchart',
    as3a: 'Scriboraq Resource Pack',
    as4a: 'Scriboraq Resource Pack',
  },
  FILTER_ARGS: namesOf('FREE', 'PAID', 'SUBSCRIPTION', 'TEACHERS', 'PUBLISHERS'),
  PROFILE_TYPES: { teacher: 'TEACHER', publisher: 'PUBLISHER' },
  PRICE_TYPES: namesOf('FREE', 'PAID', 'SUBSCRIPTION'),
  SUBSCRIPTION_STATUSES: namesOf('NOT_SUBSCRIBED', 'EXPIRED', 'ACTIVE', 'DELETED', 'TEMP_UNAVAILABLE'),
} as const

/** @public */
export default STOREFRONT_CONSTANTS
