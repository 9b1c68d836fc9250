import './reconnecting.css'
import { observer } from 'mobx-react-lite'
import { ConnectionManager } from '#foundation/collab/ConnectionManager.ts'
import { lang } from '#foundation/locale/lang.ts'

/** Says that the page is on its way back into the session, as long as it is. */
export const Reconnecting = observer(function Reconnecting({ isTrying = false }: { isTrying?: boolean }) {
  return (
    <div role="status" className="ov-reconnecting">
      {(isTrying || ConnectionManager.isLost) && !ConnectionManager.isSignedOut && (
        <p className="alert alert-warning">
          <span className="p-icon-wifi-off" aria-hidden="true" />
          {lang.presenter.session.reconnecting}
        </p>
      )}
    </div>
  )
})
