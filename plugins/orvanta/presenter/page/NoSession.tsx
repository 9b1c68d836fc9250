import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { TryAgain } from '../open-class/TryAgain.tsx'
import type { PresenterSessionManager } from '../session/manager/PresenterSessionManager.ts'
import { showSessionFailure } from '../session/sessionFailures.ts'
import { takeOver } from '../session/store/takeOver.ts'

/** Says why the class isn't there, and leads back to it, also from a colleague who has gone on with it. */
export const NoSession = observer(function NoSession({ manager }: { manager: PresenterSessionManager }) {
  const { failure, isTaughtOn } = manager
  const goBack = async () => {
    if ((await manager.retry()) && isTaughtOn) await takeOver()
  }
  const act = isTaughtOn ? lang.classSession.colleague.takeOver : undefined
  return <TryAgain text={failure} act={act} onClick={() => goBack().catch(showSessionFailure)} />
})
