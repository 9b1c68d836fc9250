// Kept for its names: nothing in the product uses this file.

import type { ReactNode } from 'react'

/**
 * Each key is a label name that also serves as a CSS class, and `types` lists the platform's
 * spellings for it. A spelling belongs in one list only, because the search stops at the first
 * entry that has it.
 */
const LABELS: Record<string, { icon: string; types: string[] }> = {
  lesson: { icon: 'resource-icon-lesson', types: ['LESSON'] },
  assessment: { icon: 'resource-icon-assessment', types: ['ASSESSMENT'] },
  assignment: { icon: 'edit', types: ['ASSIGNMENT'] },
  rubric: { icon: 'table', types: ['RUBRIC'] },
  pdf: { icon: 'file-pdf-o', types: ['PDF'] },
  'learning-pack': { icon: 'th-large', types: ['LEARNING_PACK', 'LEARNINGPACK'] },
  course: { icon: 'mortar-board', types: ['COURSE'] },
  powerpoint: { icon: 'whiteboard', types: ['PPT', 'PPTX'] },
  'word-file': { icon: 'qt-essay', types: ['DOC', 'DOCX'] },
  folder: { icon: 'folder', types: ['FOLDER', 'CATEGORY'] },
  'smart-notebook': { icon: 'flipchart', types: ['SMART_NOTEBOOK', 'SMARTNOTEBOOK'] },
  notebook: { icon: 'resource-icon-notebook', types: ['NOTEBOOK'] },
  flipchart: { icon: 'flipchart', types: ['KESTRION_FLIP_CHART', 'FLIPCHART'] },
  image: { icon: 'photo', types: ['BMP', 'GIF', 'ANIMATEDGIF', 'JPEG', 'JPG', 'PNG', 'IMAGE'] },
  'audio-file': { icon: 'volume-up', types: ['MP4_AUDIO', 'MP3', 'WAV', 'MP4', 'AUDIO'] },
  'video-file': { icon: 'film', types: ['VIDEO'] },
  document: { icon: 'qt-essay', types: ['DOCUMENT'] },
  'web-page': { icon: 'chain', types: ['WEBPAGE', 'WEB_PAGE', 'URL'] },
  widget: { icon: 'embed', types: ['WIDGET'] },
  flash: { icon: 'play-circle', types: ['SWF', 'FLV', 'F4V'] },
  zip: { icon: 'paperclip', types: ['ZIP', 'ARCHIVE'] },
}

interface LabelProps {
  /**
   * For `Icon` this is the end of an icon class, for `ObjectLabel` a key of `LABELS`.
   */
  name: string
  children?: ReactNode
}

/** The marks that tell what kind a resource is. */
export const ObjectTypeLabels = {
  // Compares case and all: 'LEARNINGPACK' is found in the second spelling of 'learning-pack',
  // while 'lesson' matches nothing and gives 'unsupported'.
  platformTypeToLabelName(type?: string | null): string {
    return Object.keys(LABELS).find((label) => LABELS[label]!.types.includes(type ?? '')) ?? 'unsupported'
  },

  // Doesn't consult `LABELS`: the name 'film' gives the class 'p-icon-film', so a label name such
  // as 'video-file' must not be passed here.
  Icon({ wrapperCls = '', name, children }: LabelProps & { wrapperCls?: string }) {
    return <span className={`${wrapperCls} p-icon-${name}`}>{children}</span>
  },

  /** The kind's icon in its colour, before the children. */
  ObjectLabel({ name, children }: LabelProps) {
    // A name without an entry, 'unsupported' among them, gets the question mark. The icon is
    // hidden from screen readers, so the children have to say the kind in words.
    return (
      <span className={`object-label ${name}`}>
        <span className={`p-icon-${LABELS[name]?.icon ?? 'question-circle'}`} aria-hidden="true" />
        {children}
      </span>
    )
  },
}
