/*
 * Loads a lesson by its id and hands it to a card player, which is a legacy view that React
 * reaches through LegacyViewRenderer. Loading and playing are separate components, so LessonPlayer
 * also works with a lesson that is already at hand.
 */
import { LessonCardsPreview } from '#drive/previews/LessonCardPlayer.tsx'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { LessonPersistence } from '#lesson/model/LessonPersistence.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { AttachmentPreviewError } from './AttachmentPreviewError.tsx'

/**
 * The cardNumber tells where to start and is one less than the number that the player is given.
 */
export type ShownLesson = Lesson & { deleted?: boolean; cardNumber?: number }

interface LessonAttachmentPreviewProps {
  id: string
  /** Without it no copy is offered. */
  onAddToResources?: () => unknown
}

export function LessonAttachmentPreview({ id, onAddToResources }: LessonAttachmentPreviewProps) {
  const { value: lesson, hasFailed } = useLoaded<ShownLesson>(id, () => LessonPersistence.getLessonById(id))
  if (hasFailed || lesson?.deleted) return <AttachmentPreviewError showError={hasFailed} isDeleted={lesson?.deleted} />
  return lesson ? <LessonPlayer lesson={lesson} onAddToResources={onAddToResources} /> : <LoadingSpinner />
}

/**
 * The lesson is handed over in onComponentDidLoad, so another lesson needs a fresh player, which
 * the key by lesson id brings about. A cardNumber of 2 is loaded as 3, and a missing one as 1.
 */
export function LessonPlayer({ lesson, onAddToResources }: { lesson: ShownLesson; onAddToResources?: () => unknown }) {
  return (
    <LegacyViewRenderer
      key={lesson.id}
      wrapperCls="preview-player"
      controller={LessonCardsPreview}
      config={{ showPager: true, fullPreview: true, isHandout: true, onAddToResources }}
      onComponentDidLoad={(player: LessonCardsPreview) => player.load(lesson, (lesson.cardNumber ?? 0) + 1)}
    />
  )
}
