import { host } from '../../host.ts'
import { logService } from '../../services/LogService.ts'
import { preferencesService } from '../../services/preferencesService.ts'

if (await isEulaAccepted()) {
  host.send('startup-finish')
} else {
  const { showFirstRun } = await import('./FirstRun.tsx')
  await showFirstRun()
  host.send('startup-show')
}

/** Who can't be known to have agreed is asked. */
async function isEulaAccepted(): Promise<boolean> {
  try {
    return (await preferencesService.readPreferences()).eulaAccepted === true
  } catch (error) {
    logService.warn('startup -> isEulaAccepted', error)
    return false
  }
}
