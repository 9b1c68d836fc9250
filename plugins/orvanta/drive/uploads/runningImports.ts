import { PageUser } from '#foundation/rest/PageUser.ts'
import type { Importer } from './IMPORTERS.ts'

interface RunningImport {
  jobId: string
  importerType: Importer['importerType']
  /** Of its file. */
  name: string
  /** It was sent for this, and didn't lie in the drive before. */
  isUpload: boolean
}

/** Somebody else may go on in the tab, whom they are no business of. */
const keyOf = () => `drive.imports/${PageUser.id}`

const save = (imports: RunningImport[]) => sessionStorage.setItem(keyOf(), JSON.stringify(imports))

/** What the server imports for this tab. A reload loses the page's own knowledge of it, but not the jobs. */
export const runningImports = {
  list: (): RunningImport[] => JSON.parse(sessionStorage.getItem(keyOf()) ?? '[]'),
  add: (one: RunningImport) => save([...runningImports.list(), one]),
  remove: (jobId: string) => save(runningImports.list().filter((one) => one.jobId !== jobId)),
}
