import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { type ImportCounts, JOB_TYPE_IDS, type Named } from '#tenant-server/contract/setup.ts'

export function describeCounts({ added, changed, unchanged, failed }: ImportCounts): string {
  return stringFormat(lang.config.uploader.counts, added, changed, unchanged, failed)
}

/** A job's status or type in the user's language, or else as the school names it. */
export function translate(id: string, name: string): string {
  const { statuses, types } = lang.config.jobView
  const texts: Record<string, string> = {
    ...statuses,
    [JOB_TYPE_IDS.STAFF]: types.STAFF,
    [JOB_TYPE_IDS.STUDENT]: types.STUDENT,
    [JOB_TYPE_IDS.MARKETING]: types.MARKETING,
  }
  return texts[id] ?? name
}

/** The entries of a drop-down, after the one that restricts nothing. */
export function afterAll(records: Named[] = []): Named[] {
  return [
    { id: '', name: lang.config.jobView.all },
    ...records.map(({ id, name }) => ({ id, name: translate(id, name) })),
  ]
}
