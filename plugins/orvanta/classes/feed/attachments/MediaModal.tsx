/*
 * Shows a picture in a modal, or hands a film or sound to VideoPreview. When a picture can't be
 * drawn, its address is asked for once more by a HEAD request, and the answer decides between two
 * messages: one for a file that can't be had, one for a file that came but isn't a picture the
 * browser can show.
 */
import { useState } from 'react'
import { VideoPreview } from '#drive/previews/mediaPreviews.tsx'
import { PreviewMessage } from '#drive/previews/PreviewMessage.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import { Modal } from '#ui-kit/modals/Modal.tsx'
import type { Attachment } from '../model/feedRecords.ts'
import { isImage, kindOf } from './AttachmentConst.ts'

/** A picture, a film or a sound of a post. */
export function MediaModal({ file, onClose }: { file: Attachment; onClose: () => void }) {
  const address = Environment.getMappedURL(file.relativeUrl ?? '')
  const { title } = lang.feedPost.activityFeedPostImages
  return (
    <Modal
      active
      showHeader
      wrapperCls="ov-media-modal"
      titleText={isImage(file) ? title : file.title}
      headerText={file.title}
      onClose={onClose}
    >
      {isImage(file) ? (
        <Picture address={address} name={file.description || file.title} />
      ) : (
        <VideoPreview address={address} name={file.title} isSound={kindOf(file) === 'AUDIO'} />
      )}
    </Modal>
  )
}

function Picture({ address, name }: { address: string; name?: string }) {
  // Undefined as long as nothing went wrong. With 'no picture' the message offers no second try,
  // with 'not loaded' it does.
  const [failure, setFailure] = useState<'not loaded' | 'no picture'>()
  const { errorTitle, errorSubtitle, errorTryAgain } = lang.feedPost.activityFeedPostImages
  // The image stays in place until the request has settled. Since isHandedOut turns a rejection
  // into false, this handler always ends in one of the two messages.
  const handleError = async () => setFailure((await isHandedOut(address)) ? 'no picture' : 'not loaded')
  if (!failure) return <img src={address} alt={name} onError={handleError} />
  return (
    <div role="alert">
      {failure === 'no picture' ? (
        <PreviewMessage icon="p-icon-no-image-icon" text={lang.drive.details.preview.pictureFailed} />
      ) : (
        <EmptyState wrapperCls="p-icon-photo" title={errorTitle} description={errorSubtitle}>
          <p>{errorTryAgain}</p>
        </EmptyState>
      )}
    </div>
  )
}

/** A browser doesn't tell why it shows no picture. A file that the school hands out can't be shown at any time. */
function isHandedOut(address: string): Promise<boolean> {
  // HEAD asks for the headers alone, so the file isn't transferred again. A 200 gives true and a
  // 404 false; a request that fails outright, as without a network, rejects and becomes false
  // through the second callback.
  return fetch(address, { method: 'HEAD' }).then(
    ({ ok }) => ok,
    () => false,
  )
}
