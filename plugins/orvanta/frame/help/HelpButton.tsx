import './support.css'
import clsx from 'clsx'
import { useCallback, useState } from 'react'
import { HelpDropdown } from './HelpDropdown.tsx'
import { IntercomButton } from './IntercomButton.tsx'

/** The header's help: the support chat, where there is one, and answers for the current page, if it names a topic. */
export function HelpButton({ helpKeyword = '', alignDropdownLeft = false }) {
  const [hasChat, setHasChat] = useState(true)
  const handleNullRender = useCallback(() => setHasChat(false), [])
  return (
    <div className={clsx('ov-help-button', !hasChat && 'ov-help-button--no-intercom')}>
      <IntercomButton onNullRender={handleNullRender} />
      {helpKeyword && <HelpDropdown keyword={helpKeyword} alignLeft={alignDropdownLeft} />}
    </div>
  )
}

/** @public */
export default HelpButton
