/*
 * Hands the first-run pages to React before asking for their window to be shown.
 */
import { host } from '../../host.ts'
import '../../utils/watchKeysAndPresses.ts'
import { showFirstRun } from './FirstRun.tsx'

await showFirstRun()
host.send('startup-show')
