/*
 * Leads a new user from the licence agreement to the slides. The agreement is read before anything
 * is rendered, and one flag decides which of the two pages is seen. Declining on the first page
 * and cancelling on the second both quit the application; the last button tells main that the
 * startup is finished.
 */
import { useState } from 'react'
import { createRoot } from 'react-dom/client'
import '#ui-kit/styles/index.css'
import '../../utils/pageLanguage.ts'
import { logService } from '#common/LogService.ts'
import { i18n } from '#common/shell/i18n.ts'
import { host } from '../../host.ts'
import { preferencesService } from '../../services/preferencesService.ts'
import { EULA } from './EULA.tsx'
import { readAgreement } from './readAgreement.ts'
import { Slides } from './Slides.tsx'

const texts = i18n.components.panels.startup

/** Shows the pages that a new user must see, once the agreement is there. */
export async function showFirstRun(): Promise<void> {
  createRoot(document.getElementById('app')!).render(<FirstRun agreement={await readAgreement()} />)
}

function FirstRun({ agreement }: { agreement: string | undefined }) {
  const [hasAgreed, setHasAgreed] = useState(false)

  const quit = () => host.send('app-quit')
  const handleAgree = async () => {
    // Saving comes first, but the slides follow even if it fails, so a broken preferences store
    // doesn't keep the user out.
    try {
      await preferencesService.changePreferences({ eulaAccepted: true })
    } catch (error) {
      // The next start asks once more.
      logService.error('FirstRun -> handleAgree', error)
    }
    setHasAgreed(true)
  }

  if (hasAgreed) {
    const actions = [
      { text: texts.intro.cancel, type: 3, wrapperCls: 'light', action: quit },
      { text: texts.intro.getStarted, type: 2, action: () => host.send('startup-finish') },
    ]
    return <Slides windowProps={{ wrapperCls: 'show-slides', actions }} />
  }
  const disagree = { text: texts.eulaDisagree, type: 3, wrapperCls: 'light', action: quit }
  const agree = { text: texts.eulaAgree, type: 2, action: handleAgree }
  // Without an agreement the only button left is the one that quits, and the slides can't be
  // reached.
  const windowProps = {
    wrapperCls: 'show-eula',
    title: texts.eulaTitle,
    subText: texts.eulaSubTitle,
    // Nobody can agree to what isn't there.
    actions: agreement === undefined ? [disagree] : [disagree, agree],
  }
  return <EULA windowProps={windowProps} agreement={agreement} />
}
