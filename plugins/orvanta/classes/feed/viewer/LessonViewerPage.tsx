/*
 * Shows one lesson, named by the route, for reading only. The page loads the lesson first and then
 * shows exactly one of player, spinner or error in its main part. The side panel is mounted once a
 * lesson that isn't deleted has come, and only then asks for the number of comments. That number
 * decides between an empty state and the list of comments.
 */
import './viewer.css'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { lang } from '#foundation/locale/lang.ts'
import { post } from '#foundation/rest/post.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { LessonPersistence } from '#lesson/model/LessonPersistence.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { ExitButton } from '#ui-kit/header/ExitButton.tsx'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { Awaited } from '../../class-page/shell/blocks.tsx'
import { AttachmentPreviewError } from '../attachments/AttachmentPreviewError.tsx'
import { LessonPlayer, type ShownLesson } from '../attachments/LessonAttachmentPreview.tsx'
import { LegacyCommentList } from '../comments/LegacyCommentList.tsx'

/** A lesson to page through, beside what has been said of it. Nothing can be changed here. */
export default function LessonViewerPage({ params: [id = ''] }: RouteProps) {
  // The id is also the key of the load, so another id in the route asks for another lesson. A
  // route without an id asks with an empty string.
  const { value: lesson, hasFailed } = useLoaded<ShownLesson>(id, () => LessonPersistence.getLessonById(id))
  // False while the lesson is loading, after a failure and for a deleted lesson. A deleted one has
  // still been loaded, so the heading can show its name above the error.
  const isShown = lesson && !lesson.deleted
  return (
    <div className="ov-lesson-viewer">
      <header className="header-container secondary">
        <ExitButton defaultRoute="/class" />
        <h1 className="ov-cut" dir="auto" title={lesson?.name}>
          {lesson?.name ?? lang.feedAttachment.attachmentListItemDisplayText.lesson}
        </h1>
      </header>
      <main>
        {isShown && <LessonPlayer lesson={lesson} />}
        {!lesson && !hasFailed && <LoadingSpinner />}
        {(hasFailed || lesson?.deleted) && <AttachmentPreviewError showError={hasFailed} isDeleted={lesson?.deleted} />}
      </main>
      {isShown && <SidePanel key={id} id={id} />}
    </div>
  )
}

function SidePanel({ id }: { id: string }) {
  // The count serves only to choose what the panel shows: 0 gives the empty state, any other
  // number the list, which gets the item's id and a page size of 5. The page gives this panel the
  // id as its key, so another lesson starts with a fresh panel.
  const details = useLoaded(id, () => post<{ commentsCount: number }>('/drive/pageDetails', { id }))
  const { recentComment } = lang.comment.commentFeed
  return (
    <aside aria-label={recentComment}>
      <Awaited answer={details}>
        {({ commentsCount }) =>
          commentsCount === 0 ? (
            <LessonViewerEmptyState />
          ) : (
            <>
              <h2 className="panel-section-title">{recentComment}</h2>
              <LegacyViewRenderer
                controller={LegacyCommentList}
                config={{ item: { id }, commentsAllowed: false, pagination: { pageSize: 5 } }}
              />
            </>
          )
        }
      </Awaited>
    </aside>
  )
}

function LessonViewerEmptyState() {
  const { header, description } = lang.tws.viewer.emptyState
  return <EmptyState wrapperCls="lesson p-icon-resource-icon-lesson" title={header} description={description} />
}
