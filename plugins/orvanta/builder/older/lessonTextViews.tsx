/*
 * Two preview tabs that show one text of a lesson each. Their owner calls load with the lesson,
 * which stores the trimmed text through set, and drawing hands that text to the shared LessonText.
 */
import type { ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { LegacyView } from '#ui-kit/legacy/core/LegacyView.tsx'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'

/** The tab of a lesson's preview that shows its description. */
export class LessonDescriptionView extends LegacyView {
  declare lessonDescription: string

  override init(options: object): void {
    super.init({ lessonDescription: '', ...options })
  }

  /**
   * May be called again with another lesson, or with none: a missing lesson, a missing text and
   * one of spaces alone end as the empty string, so no text of an earlier lesson stays behind.
   */
  override load(lesson?: Partial<Lesson>): void {
    this.set('lessonDescription', lesson?.description?.trim() ?? '')
  }

  override _tplContent(): ReactNode {
    return <LessonText text={this.lessonDescription} whenEmpty={lang.lesson.preview.noDescription} />
  }
}

/** The same for its notes. */
export class LessonNotesView extends LegacyView {
  declare lessonNotes: string

  override init(options: object): void {
    super.init({ lessonNotes: '', ...options })
  }

  override load(lesson?: Partial<Lesson>): void {
    this.set('lessonNotes', lesson?.notes?.trim() ?? '')
  }

  override _tplContent(): ReactNode {
    return <LessonText text={this.lessonNotes} whenEmpty={lang.lesson.preview.noNotes} />
  }
}

/**
 * Relies on load having trimmed the text, since a string of spaces would count as text here.
 */
function LessonText({ text, whenEmpty }: { text: string; whenEmpty: string }) {
  return text ? <SanitizedHtml isBlock text={text} /> : <EmptyState title={whenEmpty} description="" />
}
