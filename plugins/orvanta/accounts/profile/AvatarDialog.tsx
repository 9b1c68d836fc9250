import { useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { FileButton } from '#ui-kit/elements/buttons/FileButton.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '#ui-kit/modals/ModalWindow.tsx'
import { FormError } from '../passwords/FormError.tsx'
import { AvatarEditorPanel } from './AvatarEditorPanel.tsx'
import { AvatarService } from './AvatarService.ts'

interface AvatarDialogProps {
  /** The address of the present picture. */
  picture?: string
  userId: string
  onClose: () => unknown
  /** Gets the address of the new picture; the empty text when there is none any more. */
  onChange: (picture: string) => unknown
}

/** Lets users choose and frame a picture of themselves, or do without one. */
export default function AvatarDialog({ picture, userId, onClose, onChange }: AvatarDialogProps) {
  const panel = useRef<AvatarEditorPanel>(null)
  const [{ image, isUnreadable }, setChoice] = useState<{ image?: File; isUnreadable?: boolean }>({})
  const [isBusy, setIsBusy] = useState(false)
  const texts = lang.user.avatar

  const send = async (request: Promise<unknown>, result: string) => {
    setIsBusy(true)
    try {
      await request
      onChange(result)
      onClose()
    } catch {
      showNotice({ type: 'error', text: texts.saveFailed, timeout: 0 })
      setIsBusy(false)
    }
  }

  return (
    <ModalWindow title={texts.title} onClose={onClose}>
      <ModalWindowBody>
        {image ? (
          <AvatarEditorPanel
            ref={panel}
            image={image}
            size={280}
            setScale
            onLoadFailure={() => setChoice({ isUnreadable: true })}
            onSave={(framed) => send(AvatarService.setAvatar(String(framed), userId), String(framed))}
          />
        ) : (
          <>
            <p>{texts.directions}</p>
            {isUnreadable && <FormError text={texts.unreadable} />}
          </>
        )}
        <FileButton text={texts.chooseBtn} onFileSelected={(files) => setChoice({ image: files[0] })} />
      </ModalWindowBody>
      <ModalWindowFooter>
        {picture && !image && (
          <Button
            text={texts.removeBtn}
            isLoading={isBusy}
            action={() => send(AvatarService.deleteAvatar(userId), '')}
          />
        )}
        <Button
          buttonType={1}
          text={texts.saveBtn}
          disabled={!image}
          isLoading={isBusy}
          action={() => isBusy || panel.current?.handleSave()}
        />
      </ModalWindowFooter>
    </ModalWindow>
  )
}
