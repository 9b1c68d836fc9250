/*
 * Draws the empty state of a class list, with a button to add a class and a link to a video. Each
 * appears only if there is something behind it.
 */
import clsx from 'clsx'
import { useEffect } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { VideoLightbox } from '#ui-kit/media/VideoLightbox.ts'

interface ClassOverviewEmptyStateProps {
  header?: string
  description?: string
  initialLoading?: boolean
  wrapperCls?: string
  /**
   * Its absence means that the user may not add a class: the button goes, and the default
   * description changes to the mayNotAdd text.
   */
  onAddClassDidClick?: () => void
}

/** Invites a teacher who has no class to make one. */
export function ClassOverviewEmptyState(props: ClassOverviewEmptyStateProps) {
  const { empty, addBtn, watchVideoLinkLbl } = lang.class.overview
  const {
    header = empty.header,
    description = props.onAddClassDidClick ? empty.description : empty.mayNotAdd,
    initialLoading,
    wrapperCls,
    onAddClassDidClick,
  } = props
  const video = AppConfig.getClassVideoUrl()
  // Runs once after the first draw, when the video link is already in the document for the
  // lightbox to find.
  useEffect(() => VideoLightbox.refresh(), [])
  return (
    <EmptyState
      wrapperCls={clsx('p-icon-mortar-board', wrapperCls, initialLoading && 'loading')}
      title={header}
      description={description}
    >
      {onAddClassDidClick && (
        <Button buttonType={1} icon="p-icon-plus" text={addBtn} action={() => onAddClassDidClick()} />
      )}
      {video && (
        <a href={video} data-rel="lightbox">
          {watchVideoLinkLbl}
        </a>
      )}
    </EmptyState>
  )
}
