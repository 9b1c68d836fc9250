/*
 * Puts a VideoPlayer into an OVAriaModal that is named by the video's description. It keeps no
 * state: the owner says through active whether it is open, and hears of an exit through onExit.
 */
import clsx from 'clsx'
import { memo } from 'react'
import { ModalLayout } from '../modals/ModalLayout.tsx'
import { OVAriaModal } from '../modals/OVAriaModal.tsx'
import { VideoPlayer, type VideoRecord } from './VideoPlayer.tsx'

export interface VideoModalProps {
  video?: VideoRecord
  active?: boolean
  appNodeId?: string
  wrapperCls?: string
  /** Escape or a click beside the video. The owner then hides the modal. */
  onExit?: () => unknown
}

/** Plays a video over the page. */
export const VideoModal = memo(function VideoModal({
  video,
  active,
  appNodeId = 'root',
  wrapperCls = '',
  onExit,
}: VideoModalProps) {
  // Without a video nothing is drawn, even if active is true, so an owner may set active before it
  // has the record.
  if (!video) return null
  return (
    <OVAriaModal
      wrapperCls={clsx('video-modal', wrapperCls)}
      active={active}
      appNodeId={appNodeId}
      titleText={video.description}
      onExit={() => onExit?.()}
    >
      <ModalLayout
        wrapperCls="video-modal__layout"
        Body={
          <div className="video-modal__body">
            <VideoPlayer video={video} />
          </div>
        }
      />
    </OVAriaModal>
  )
})
