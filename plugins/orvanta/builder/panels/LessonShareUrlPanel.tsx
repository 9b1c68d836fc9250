/*
 * Shows an author the share address of a lesson and a switch that turns sharing on and off. The
 * sharing state comes from the server on mount and again when `openCollaboration` of the lesson
 * changes; after that, each action replaces it with the state its request answers with. What is
 * drawn follows from that one state: a protected lesson gets a warning and a disabled switch, and
 * a shared one its address. Someone who isn't the author sees only a message, as nothing is asked
 * for them.
 */
import { useEffect, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { clearNotices, showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#lesson/commands/sendEdit.ts'
import type { Lesson } from '#lesson/model/Lesson.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { Field } from '#ui-kit/elements/form/Field.tsx'
import { DriveShareService, type SharingState } from './DriveShareService.ts'
import { Panel } from './Panel.tsx'

/** Opens the lesson to colleagues by its address. The server tells the open pages of it, this one too. */
export function LessonShareUrlPanel({ lesson, onCancel }: { lesson: Lesson; onCancel: () => unknown }) {
  const { id, authorAndOwner, openCollaboration } = lesson
  const [sharing, setSharing] = useState<SharingState>()
  const [isBusy, setBusy] = useState(false)
  const texts = lang.lesson.openCollaboration

  // biome-ignore lint/correctness/useExhaustiveDependencies: asked again when another page has switched it
  useEffect(() => {
    if (authorAndOwner) DriveShareService.getShareUrl(id).then(setSharing, showRefusal)
  }, [id, authorAndOwner, openCollaboration])

  // Takes a request that has already started, so callers must check `isBusy` before they make one,
  // as the switch does.
  const change = async (request: Promise<SharingState>, success?: string) => {
    setBusy(true)
    try {
      // A refused request never gets here, so the switch, drawn from `sharing`, keeps its earlier
      // position.
      setSharing(await request)
      if (success) clearNotices()
      if (success) showNotice({ type: 'success', text: success })
    } catch (failure) {
      showRefusal(failure)
    }
    // Reached after a refusal too, since the catch doesn't throw again.
    setBusy(false)
  }
  // Taken off the service, these run without it as their `this` and must not depend on it.
  const { startSharingUrl, stopSharingUrl, unprotectLesson } = DriveShareService
  return (
    <Panel title={texts.title} className="lesson-share-url" onCancel={onCancel}>
      {!authorAndOwner && <p className="alert p-icon-info-circle">{texts.onlyAuthor}</p>}
      {sharing?.protectedObject && (
        <>
          <p className="alert alert-warning p-icon-lock">{texts.isProtected}</p>
          <Button
            text={texts.unprotect}
            isLoading={isBusy}
            action={() => change(unprotectLesson(id), texts.unprotectLesson)}
          />
        </>
      )}
      {sharing && (
        <>
          <Tick
            isSwitch
            checked={sharing.openCollaboration}
            disabled={sharing.protectedObject}
            onChange={(isOn) => isBusy || change((isOn ? startSharingUrl : stopSharingUrl)(id))}
          >
            {texts.switchLabel}
          </Tick>
          <p className="ov-muted ov-small">{texts.hint}</p>
        </>
      )}
      {sharing?.openCollaboration && <ShareAddress url={sharing.url} />}
    </Panel>
  )
}

function ShareAddress({ url }: { url: string }) {
  const texts = lang.lesson.openCollaboration
  const handleCopy = async () => {
    try {
      await navigator.clipboard.writeText(url)
      showNotice({ type: 'success', text: texts.copied })
    } catch {
      // Pages of a plain http host have no clipboard, and a browser may refuse it.
      showRefusal(texts.copyFailed)
    }
  }
  return (
    <>
      <Field label={texts.address}>
        {({ id }) => (
          <input
            id={id}
            ref={selectAll}
            className="form-control field-share-url"
            dir="ltr"
            readOnly
            value={url}
            onFocus={({ target }) => target.select()}
          />
        )}
      </Field>
      <Button icon="p-icon-copy" text={texts.copy} action={handleCopy} />
    </>
  )
}

/**
 * Focusing sets off the input's `onFocus`, which selects the address. It stands outside the
 * component to stay the same function: React calls a new ref callback at every render, which would
 * pull the focus back here. On unmount it gets null.
 */
const selectAll = (field: HTMLInputElement | null) => field?.focus()
