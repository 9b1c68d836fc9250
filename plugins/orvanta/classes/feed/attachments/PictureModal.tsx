/*
 * Shows a picture in a modal and puts a message in its place when the browser reports an error.
 * Unlike MediaModal it doesn't ask the server for the cause, so there is a single message.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { Attachment } from '../model/feedRecords.ts'

/**
 * The modal is active for as long as it is mounted, so the caller has to take it away in onClose.
 * The description serves as alternative text, or else the title.
 */
export function PictureModal({ picture, onClose }: { picture: Attachment; onClose: () => void }) {
  const [hasFailed, setFailed] = useState(false)
  const { title, errorTitle, errorSubtitle, errorTryAgain } = lang.feedPost.activityFeedPostImages
  return (
    <Modal
      active
      showHeader
      wrapperCls="ov-picture-modal"
      titleText={title}
      headerText={picture.title}
      onClose={onClose}
    >
      {hasFailed ? (
        <div role="alert">
          <EmptyState wrapperCls="p-icon-photo" title={errorTitle} description={errorSubtitle}>
            <p>{errorTryAgain}</p>
          </EmptyState>
        </div>
      ) : (
        <img
          src={Environment.getMappedURL(picture.relativeUrl)}
          alt={picture.description || picture.title}
          onError={() => setFailed(true)}
        />
      )}
    </Modal>
  )
}
