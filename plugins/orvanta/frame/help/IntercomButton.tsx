import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { IntercomService } from '#foundation/support/IntercomService.ts'
import { IntercomStore } from '#foundation/support/IntercomStore.ts'

/** Opens and closes the support messenger, and tells how many of its messages are unread. */
export const IntercomButton = observer(function IntercomButton({
  onNullRender,
}: {
  /** Called once when there is no messenger to open. */
  onNullRender?: () => void
}) {
  const { isActive, isVisible, unreadCount } = IntercomStore
  const notify = useRef(onNullRender)
  useEffect(() => {
    if (!IntercomStore.isActive) notify.current?.()
  }, [])

  if (!isActive) return null
  return (
    <button
      type="button"
      className="ov-intercom-button button button-tertiary mod-icon"
      title={lang.core.intercom.launcher}
      aria-label={lang.core.intercom.launcher}
      aria-expanded={isVisible}
      onClick={() => IntercomService.togglePanel()}
    >
      {unreadCount > 0 && <span className="ov-intercom-button__badge badge">{unreadCount}</span>}
      <span className="ov-intercom-launcher-button p-icon-comment" aria-hidden="true" />
    </button>
  )
})
