import { useEffect } from 'react'
import { DesktopBridge } from '#foundation/hosts/DesktopBridge.ts'
import { lang } from '#foundation/locale/lang.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { saveLessonFile } from '#lesson/commands/saveLessonFile.ts'
import { keyOf } from '#lesson/stage/keyboard/shortcuts.ts'
import { HeaderButton } from '#ui-kit/elements/builder-header/HeaderButton.tsx'
import type { BuilderStore } from './BuilderStore.ts'
import { uploadLessonFile } from './fileActions.ts'

/** What the header offers for a lesson in a file on this computer. */
export function FileButtons({ store }: { store: BuilderStore }) {
  const texts = lang.lesson.builder.file
  // The teacher may sign in at the wheel while the builder is open, so it is asked at the press.
  const upload = () =>
    DesktopBridge.isWheelAuthenticated()
      ? uploadLessonFile(store)
      : showNotice({ type: 'warning', text: texts.signInFirst, timeout: 8000 })
  return (
    <>
      <HeaderButton text={texts.save} icon="p-icon-save" action={() => saveLessonFile()} />
      <HeaderButton text={texts.saveAs} icon="p-icon-duplicate" action={() => saveLessonFile({ saveAs: true })} />
      <HeaderButton text={texts.upload} icon="p-icon-upload" action={upload} />
    </>
  )
}

/** Ctrl+S, also while the header is hidden. */
export function useSaveShortcut(isOn: boolean): void {
  useEffect(() => {
    if (!isOn) return
    const handleKeyDown = (event: KeyboardEvent) => {
      if (!(event.ctrlKey || event.metaKey) || event.altKey || keyOf(event) !== 's') return
      event.preventDefault()
      if (!event.repeat) void saveLessonFile({ saveAs: event.shiftKey })
    }
    addEventListener('keydown', handleKeyDown, true)
    return () => removeEventListener('keydown', handleKeyDown, true)
  }, [isOn])
}
