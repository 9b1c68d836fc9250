/*
 * Wraps its children in a drop zone for picture files. A dropped file is read, stored through the
 * shell in the local app or uploaded otherwise, and the resulting address goes to onAttach. Two
 * refs carry the state that outlives a render: the element that takes the drop and the newest
 * callback.
 */
import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react'
import { shellService } from '#assessment/services/sendRequest.ts'
import { downloadPath } from '#drive/services/resourceAddresses.ts'
import { acceptFiles } from '#drive/uploads/acceptFiles.ts'
import { uploadPicture } from '#drive/uploads/ImageUriUploadService.ts'
import { readPictureFile } from '#drive/uploads/readPictureFile.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { ErrorLog } from '#foundation/utils/ErrorLog.ts'

interface PictureDropProps {
  disabled?: boolean
  isLocalApp?: boolean
  onAttach: (url: string) => void
  children: ReactNode
}

/** Takes a picture file that is dropped on what it holds, and stores it at the school or in the assessment's file. */
export function PictureDrop({ disabled, isLocalApp, onAttach, children }: PictureDropProps) {
  const holder = useRef<HTMLDivElement>(null)
  const [isBusy, setBusy] = useState(false)
  // The teacher may go on writing during the upload.
  const attach = useRef<typeof onAttach>(undefined)
  // Without a dependency array this runs after each render, so an upload that ends late calls the
  // newest onAttach rather than the one from the time of the drop. The cleanup empties the ref, so
  // after unmounting the address goes nowhere.
  useEffect(() => {
    attach.current = onAttach
    return () => {
      attach.current = undefined
    }
  })
  const handleDrop = useEffectEvent(async (file: File) => {
    setBusy(true)
    try {
      const url = await storePicture(file, isLocalApp)
      attach.current?.(url)
    } catch (error) {
      ErrorLog.warn('PictureDrop -> handleDrop', error)
      showRefusal(error, lang.assessmentQuestionLabelImage.dropFailed)
    }
    // Reached after success and after failure alike, because the catch above doesn't rethrow.
    setBusy(false)
  })
  // Registers anew when `disabled` changes, since the callback that names the target closes over
  // it. Only the first file of a drop is used.
  useEffect(() => {
    const row = holder.current!
    return acceptFiles(
      row,
      () => (disabled ? undefined : { folder: row, row }),
      ([file]) => handleDrop(file!),
    )
  }, [disabled])
  return (
    <div ref={holder} className="ovab-picture-drop" aria-busy={isBusy}>
      {children}
    </div>
  )
}

/**
 * Both branches start from the same read result and end in an address that can be shown: the shell
 * returns one directly, while an upload returns an id that downloadPath turns into one.
 */
async function storePicture(file: File, isLocalApp?: boolean): Promise<string> {
  const address = await readPictureFile(file)
  if (isLocalApp) return ((await shellService().getAttachment(address)) as { url: string }).url
  return downloadPath((await uploadPicture(address)).id)
}
