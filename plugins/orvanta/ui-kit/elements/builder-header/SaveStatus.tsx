import { lang } from '#foundation/locale/lang.ts'
import { HeaderStatus } from './HeaderStatus.tsx'

interface SaveStatusProps {
  /** What is being done with the document, such as "Saving". */
  work?: string | false
  hasFailed?: boolean
  /** Left out while there is nothing to say: of no document, or of a new one that nobody has changed. */
  isSaved?: boolean
}

/** Whether a document is stored, in the words and looks that all builders share. */
export function SaveStatus({ work, hasFailed, isSaved }: SaveStatusProps) {
  const { notSaved, unsaved } = lang.assessmentBuilder.builderHeader.status
  if (work) return <HeaderStatus text={work} look="p-icon-spinner" />
  if (hasFailed) return <HeaderStatus text={notSaved} look="p-icon-exclamation mod-failed" />
  if (isSaved === undefined) return <HeaderStatus />
  if (!isSaved) return <HeaderStatus text={unsaved} look="p-icon-pencil" />
  return <HeaderStatus text={lang.elementBuilderHeader.saveStatus.saved} look="p-icon-check" />
}
