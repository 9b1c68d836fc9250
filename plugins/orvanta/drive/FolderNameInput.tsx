import { type KeyboardEvent, useEffect, useEffectEvent, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'

export interface FolderNameInputProps {
  value?: string
  placeholder?: string
  /** Called once: with the trimmed name, or with none when the user has cancelled. `isLeft` says that nobody pressed Enter. */
  onFinish: (name?: string, isLeft?: boolean) => void
}

/** The name of a folder, typed in its place. Enter and leaving the field or the page finish it, Escape cancels. */
export function FolderNameInput({ value = '', placeholder, onFinish }: FolderNameInputProps) {
  const input = useRef<HTMLInputElement>(null)
  const isFinished = useRef(false)
  useEffect(() => {
    input.current?.focus()
    input.current?.select()
  }, [])
  const finish = (name?: string, isLeft = false) => {
    if (isFinished.current) return
    isFinished.current = true
    onFinish(name?.trim(), isLeft)
  }
  const isBegun = useEffectEvent(() => !isFinished.current && input.current?.value.trim() !== value)
  const finishInTime = useEffectEvent(async () => {
    finish(input.current?.value, true)
    return true
  })
  useEffect(
    () =>
      guardLeaving(
        () => isBegun(),
        () => finishInTime(),
      ),
    [],
  )
  const handleKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key !== 'Enter' && event.key !== 'Escape') return
    // Neither the form nor the panel around it is meant.
    event.preventDefault()
    event.stopPropagation()
    finish(event.key === 'Enter' ? event.currentTarget.value : undefined)
  }
  return (
    <input
      ref={input}
      className="form-control ov-folder-name"
      aria-label={lang.drive.tree.nameLbl}
      dir="auto"
      maxLength={255}
      defaultValue={value}
      placeholder={placeholder}
      onKeyDown={handleKeyDown}
      onClick={(event) => event.stopPropagation()}
      onBlur={(event) => finish(event.currentTarget.value, true)}
    />
  )
}
