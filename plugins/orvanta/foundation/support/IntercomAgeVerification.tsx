import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import { lang } from '../locale/lang.ts'
import { IntercomService } from './IntercomService.ts'

/** Asks visitors to confirm that they are grown up before they chat. */
export function IntercomAgeVerification() {
  const [isShown, setIsShown] = useState(true)
  if (!isShown) return null

  const { verificationMsg1, verificationMsg2, verificationMsgConfirm, verificationMsgCancel } = lang.core.intercom
  const handleCancelDidClick = () => {
    setIsShown(false)
    IntercomService.togglePanel(false)
  }
  return (
    <div className="age-verification-outer">
      <div className="age-verification-inner">
        <div className="verification-message">
          <p>{verificationMsg1}</p>
          <p>{verificationMsg2}</p>
          <label className="checkbox-column" htmlFor="confirm">
            <input id="confirm" name="confirm" type="checkbox" checked={!isShown} onChange={() => setIsShown(false)} />
            {verificationMsgConfirm}
          </label>
          <button type="button" className="button button-tertiary" onClick={handleCancelDidClick}>
            {verificationMsgCancel}
          </button>
        </div>
      </div>
    </div>
  )
}

/** Shows the question in an element of the messenger, until the function that it returns is called. */
export function renderAgeVerification(container: HTMLElement): () => void {
  const root = createRoot(container)
  root.render(<IntercomAgeVerification />)
  return () => root.unmount()
}
