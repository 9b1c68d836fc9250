import { host } from '../../host.ts'
import { showFirstRun } from './FirstRun.tsx'

await showFirstRun()
host.send('startup-show')
