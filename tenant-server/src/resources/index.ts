import type { Resource } from '../http/resource.ts'
import { accounts } from './accounts/accounts.ts'
import { analytics } from './analytics/analytics.ts'
import { classes } from './classes/classes.ts'
import { collaboration } from './collaboration/collaboration.ts'
import { configuration } from './configuration/configuration.ts'
import { help } from './help/help.ts'
import { passwordReset } from './passwordReset/passwordReset.ts'
import { profile } from './profile/profile.ts'
import { referenceData } from './referenceData/referenceData.ts'
import { requests } from './requests/requests.ts'
import { standards } from './standards/standards.ts'
import { videoMarks } from './videoMarks/videoMarks.ts'

/** Everything that the server answers under its REST root. */
export const resources: readonly Resource[] = [
  accounts,
  analytics,
  classes,
  collaboration,
  configuration,
  help,
  passwordReset,
  profile,
  referenceData,
  requests,
  standards,
  videoMarks,
]
