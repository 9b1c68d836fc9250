import { IMPORT_KINDS } from '../imports/importKinds.ts'
import { publishJob, takeJob } from '../marketplace/jobs.ts'
import type { JobKind } from './JobKind.ts'

/** The kinds that begin again when a restart has interrupted them. All others then fail, and say why. */
export const RESUMED_KINDS: readonly JobKind[] = [...IMPORT_KINDS, publishJob, takeJob]
