/*
 * Renders two buttons for attaching to a post: one asks the owner to open the drive, the other
 * opens the device's file chooser through a hidden input. Files chosen there are split by their
 * names: those of a known kind go to the owner in one call, the others are listed in one error
 * message with their reasons. Nothing is uploaded here.
 */
import { type ChangeEvent, useRef } from 'react'
import { ResourceConstants } from '#drive/services/ResourceConstants.ts'
import { whyNotTaken } from '#drive/uploads/whyNotTaken.ts'
import { BrowserInfo } from '#foundation/components/BrowserInfo.ts'
import { labelledText } from '#foundation/locale/labelled.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showError } from '#foundation/notices/showNotice.ts'
import { ATTACHABLE_FILE_TYPES, kindOfFileName } from '#tenant-server/contract/feed.ts'

/**
 * Narrows what the device's chooser offers and explains refusals. The decision itself rests with
 * kindOfFileName, as a chooser's filter is only a hint and Safari gets none.
 */
const EXTENSIONS = ResourceConstants.toFileExtentions(ATTACHABLE_FILE_TYPES)

interface FeedFileOptionsProps {
  disableFileButtons?: boolean
  onResourceClick: () => void
  onFilesSelected: (files: File[]) => void
}

/** The two ways to attach: from the drive, and from this device. */
export function FeedFileOptions({
  disableFileButtons: disabled,
  onResourceClick,
  onFilesSelected,
}: FeedFileOptionsProps) {
  const chooser = useRef<HTMLInputElement>(null)
  const { attachResource, attachFile } = lang.feedPost.activityFeedPostInput.labels
  const handleChoice = ({ currentTarget }: ChangeEvent<HTMLInputElement>) => {
    // Copied into an array first, since clearing the value below also clears the input's
    // selection.
    const chosen = [...(currentTarget.files ?? [])]
    // The same file can then be chosen again.
    currentTarget.value = ''
    // By their names, as the school judges them: devices differ in the media types that they give.
    const accepted = chosen.filter(({ name }) => kindOfFileName(name))
    const leftOut = chosen.filter((file) => !accepted.includes(file))
    const reasons = leftOut.map(({ name }) => labelledText(name, whyNotTaken(name, EXTENSIONS)))
    // One choice can lead to both calls: of two files with one refused, the error names that one
    // and the other is still handed on.
    if (leftOut.length > 0)
      showError([lang.resourceAttachment.error.unsupportedFileTypeGeneric, ...reasons].join('<br/>'))
    if (accepted.length > 0) onFilesSelected(accepted)
  }
  const button = (icon: string, word: string, label: string, onClick: () => void) => (
    <button
      type="button"
      className="button button-tertiary"
      title={label}
      aria-label={label}
      disabled={disabled}
      onClick={onClick}
    >
      <span className={`p-icon-${icon}`} aria-hidden />
      <span className="ov-post-input__word">{word}</span>
    </button>
  )
  return (
    <div className="ov-post-input__attach">
      {button('paperclip', lang.tws.header.drive, attachResource, onResourceClick)}
      {button('file-upload', lang.feedAttachment.attachmentListItemDisplayText.file, attachFile, () =>
        chooser.current?.click(),
      )}
      <input
        ref={chooser}
        hidden
        multiple
        type="file"
        accept={BrowserInfo.browserName === BrowserInfo.BROWSERS.SAFARI ? '*' : EXTENSIONS.join()}
        onChange={handleChoice}
      />
    </div>
  )
}
