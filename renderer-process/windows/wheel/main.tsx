import { flushSync } from 'react-dom'
import { createRoot } from 'react-dom/client'
import '../../styles/wheel.css'
import '../../utils/clicker.ts'
import '../../utils/watchKeysAndPresses.ts'
import '../../utils/dragRegions.ts'
import '../../utils/pageLanguage.ts'
import { getDateLocale } from '#common/shell/locale.ts'
import { host } from '../../host.ts'
import { firstRunDate } from '../../panels/menu/firstRunDate.ts'
import { loadPanels } from '../../panels/registry.tsx'
import './pressTouchedSector.ts'
import { Wheel } from './Wheel.tsx'

const { documentElement, body } = document
if (host.info.platform === 'win32') documentElement.classList.add('win')
if (host.flags.isRTL) {
  setTimeout(() => {
    body.dir = 'rtl'
    body.className += ' lang-rtl rtl'
  }, 100)
}
// At once, for main sends the file to open when the page has loaded.
flushSync(() => createRoot(document.getElementById('app')!).render(<Wheel />))
// A busy computer is never idle.
addEventListener('load', () => requestIdleCallback(() => void loadTheRest(), { timeout: 1000 }))

/** What the panels need, fetched when the wheel stands, so that none keeps the teacher waiting. */
async function loadTheRest(): Promise<void> {
  // The first start counts, not the first look at it.
  firstRunDate()
  const { setDateLocale } = await import('#foundation/utils/dates.ts')
  await Promise.all([loadPanels(), setDateLocale(getDateLocale())])
  const { offerUnsavedWork } = await import('./offerUnsavedWork.ts')
  await offerUnsavedWork()
}
