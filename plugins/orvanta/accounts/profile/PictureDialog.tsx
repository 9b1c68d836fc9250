/*
 * Leads from the choice of a picture to onSave. A file or a camera picture opens the framing panel
 * and hides the stock pictures; a stock address is saved as it stands; a problem is shown as an
 * error. Saving a framed picture takes a detour: the button calls the panel's handleSave, whose
 * onSave comes back here and goes through send, as a stock picture and a removal do directly.
 */
import { useRef, useState } from 'react'
import { StockAvatarSelectPanel } from '#assignments/badges/designer/StockAvatarSelectPanel.tsx'
import { CameraService } from '#foundation/hosts/CameraService.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FileButton } from '#ui-kit/elements/buttons/FileButton.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '#ui-kit/modals/ModalWindow.tsx'
import { FormError } from '../passwords/FormError.tsx'
import { AvatarEditorPanel } from './AvatarEditorPanel.tsx'

interface PictureDialogProps {
  title: string
  directions: string
  useCamera?: boolean
  useStock?: boolean
  /** Gets a data address, or the address of a stock picture. */
  onSave: (picture: string) => Promise<unknown>
  /** Only where there is a picture. */
  onRemove?: () => Promise<unknown>
  onClose: () => unknown
}

/**
 * Each setChoice replaces the whole object with one of these fields, so a new picture clears an
 * old problem, and a problem clears the picture and disables saving.
 */
interface Choice {
  /** Still to be framed. */
  image?: File | string
  stock?: string
  problem?: string
}

/** Lets users choose and frame a picture, or do without one. */
export function PictureDialog({
  title,
  directions,
  useCamera,
  useStock,
  onSave,
  onRemove,
  onClose,
}: PictureDialogProps) {
  // Null until an image is chosen, because the panel isn't drawn before.
  const panel = useRef<AvatarEditorPanel>(null)
  const [{ image, stock, problem }, setChoice] = useState<Choice>({})
  const [isBusy, setIsBusy] = useState(false)
  const [isAtCamera, setIsAtCamera] = useState(false)
  const texts = lang.user.avatar

  const send = async (request: () => Promise<unknown>) => {
    if (isBusy) return
    setIsBusy(true)
    // Must not reject, or the buttons would stay busy. AvatarChooser keeps to this by catching
    // failed requests itself.
    await request()
    setIsBusy(false)
  }
  const takePicture = async () => {
    // The dialog draws nothing while the camera is open but stays mounted, so an earlier choice
    // survives if the user takes no picture. Its panel is built anew afterwards, with the zoom
    // back at 1.
    setIsAtCamera(true)
    try {
      setChoice({ image: await CameraService.takePicture() })
    } catch (reason) {
      // Without a reason the user has just taken none.
      if (reason) setChoice({ problem: lang.core.captureImage.noCamera })
    }
    // Comes after the choice is set, so the dialog returns with the new picture or the problem
    // already in it.
    setIsAtCamera(false)
  }

  // The camera has a window of its own.
  if (isAtCamera) return null
  // The panel is used without getBlob, so what it hands over is already a string. Removing is
  // offered only while nothing new is chosen, which keeps it apart from saving.
  return (
    <ModalWindow title={title} onClose={onClose}>
      <ModalWindowBody>
        {image ? (
          <AvatarEditorPanel
            ref={panel}
            image={image}
            size={280}
            setScale
            onLoadFailure={() => setChoice({ problem: texts.unreadable })}
            onSave={(framed) => send(() => onSave(String(framed)))}
          />
        ) : (
          <p>{directions}</p>
        )}
        <FormError text={problem} />
        <div className="button-group">
          <FileButton text={texts.chooseBtn} onFileSelected={(files) => setChoice({ image: files[0] })} />
          {useCamera && <Button buttonType={4} icon="p-icon-camera" text={texts.cameraBtn} action={takePicture} />}
        </div>
        {useStock && !image && (
          <>
            <h3>{texts.stockHeading}</h3>
            <StockAvatarSelectPanel onSelected={(address) => setChoice({ stock: address })} />
          </>
        )}
      </ModalWindowBody>
      <ModalWindowFooter>
        {onRemove && !image && !stock && (
          <Button text={texts.removeBtn} isLoading={isBusy} action={() => send(onRemove)} />
        )}
        <Button
          buttonType={1}
          text={texts.saveBtn}
          disabled={!image && !stock}
          isLoading={isBusy}
          action={() => (stock ? send(() => onSave(stock)) : panel.current?.handleSave())}
        />
      </ModalWindowFooter>
    </ModalWindow>
  )
}
