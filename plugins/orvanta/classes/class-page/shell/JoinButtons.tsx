/*
 * Draws the refresh button and the way into a session from the observable state of a
 * `LiveSessions`, and redraws when that changes. With two or more sessions the user picks one from
 * a list; with one the button joins it directly, and with none it is disabled and its tooltip says
 * why.
 */
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { followNews } from '#foundation/collab/followNews.ts'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { DropdownButton } from '#ui-kit/elements/buttons/DropdownButton.tsx'
import type { LiveSessions } from './LiveSessions.ts'

/** Takes a student into the running session, or into the one of several that they choose by its teacher. */
export const JoinButtons = observer(function JoinButtons({ live }: { live: LiveSessions }) {
  const { join, refresh, notRunning } = lang.class.header
  const { activeSessions, sessionIsActive } = live
  // News that names no class counts as news for this one, since the id then defaults to its own;
  // another class's id is ignored. What `followNews` returns serves as the effect's cleanup, which
  // runs on unmounting and before a different `live` is followed.
  useEffect(() => followNews('session', (id = live.classId) => id === live.classId && live.refresh()), [live])
  return (
    <div className="ov-buttons">
      <Button wrapperCls="mod-icon" icon="p-icon-refresh" tooltip={refresh} action={live.refresh} />
      {activeSessions.length > 1 ? (
        <DropdownButton
          buttonCls="button-primary"
          title={join}
          hasCaret
          options={activeSessions.map(({ text, classCode }) => ({ id: classCode, text }))}
          onSelect={({ id }) => live.join({ classCode: id })}
        />
      ) : (
        <Button
          buttonType={1}
          icon="p-icon-sign-in"
          text={join}
          tooltip={sessionIsActive ? '' : notRunning}
          disabled={!sessionIsActive}
          action={() => live.join(activeSessions[0])}
        />
      )}
    </div>
  )
})
