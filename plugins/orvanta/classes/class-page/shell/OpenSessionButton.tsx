/*
 * Connects a session for the class on a click and then opens the session dialog, moving from
 * closed through opening to open. Leaving the dialog closes it again, after which the button can
 * start over.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { SessionModalWithStore } from '#presenter/open-class/SessionModalWithStore.tsx'
import { showSessionFailure } from '#presenter/session/sessionFailures.ts'
import { connectSession } from '#presenter/session/store/connectSession.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

/** Starts the teacher's session with this class, and shows who joins. */
export function OpenSessionButton({ classId, isMain }: { classId: string; isMain: boolean }) {
  const [state, setState] = useState<'closed' | 'opening' | 'open'>('closed')
  const handleClick = async () => {
    // Clicks while a session is connecting or open are ignored, so they don't connect a second
    // time.
    if (state !== 'closed') return
    setState('opening')
    try {
      // A falsy answer means that no session was connected, without an error: the button goes back
      // to closed and no message appears.
      setState((await connectSession(classId)) ? 'open' : 'closed')
    } catch (error) {
      showSessionFailure(error)
      setState('closed')
    }
  }
  return (
    <>
      <Button
        buttonType={isMain ? 1 : 2}
        icon="p-icon-user-group"
        text={lang.class.header.openSession}
        isLoading={state === 'opening'}
        action={handleClick}
      />
      <SessionModalWithStore active={state === 'open'} onExit={() => setState('closed')} />
    </>
  )
}
