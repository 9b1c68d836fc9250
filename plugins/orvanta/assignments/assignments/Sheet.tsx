/*
 * Small pieces that the assignment pages share: a titled panel, a date format, the tags of a
 * response's status and a text that can only be read. They keep no state and draw what they are
 * given, so the caller decides what stands in for a missing text.
 */
import './assignments.css'
import type { ReactNode } from 'react'
import { labelOfStatus, toneOfStatus } from '#classes/class-page/delivered/assignments/responseStatus.ts'
import { lang } from '#foundation/locale/lang.ts'
import { dayjs } from '#foundation/utils/dates.ts'
import { hasContent } from '#question-types/rules/plainText.ts'
import type { ResponseRow } from '#tenant-server/contract/assignments.ts'
import { SanitizedHtml } from '#ui-kit/media/SanitizedHtml.tsx'

/** A panel of the assignment pages. */
export function Sheet({ title, aside, children }: { title?: string; aside?: ReactNode; children?: ReactNode }) {
  return (
    <section className="ov-sheet" aria-label={title}>
      <header>
        <h2 dir="auto" data-print-name>
          {title}
        </h2>
        {aside}
      </header>
      {children}
    </section>
  )
}

/**
 * dayjs takes undefined for now, so a missing time comes out as the present moment and not as an
 * empty text.
 */
export const formatMoment = (time?: number) => dayjs(time).format('lll')

export function StatusTags(row: Pick<ResponseRow, 'status' | 'late'> & Partial<ResponseRow>) {
  return (
    <>
      <span className={`ov-tag ${toneOfStatus(row)}`}>{labelOfStatus(row)}</span>
      {row.late && <span className="ov-tag danger">{lang.assignment.scoring.late}</span>}
    </>
  )
}

interface InstructionsViewProps {
  instructions?: string
  /** None where something else stands for the text. */
  emptyText: string | false
}

/** Instructions or a response that can only be read. */
export function InstructionsView({ instructions, emptyText }: InstructionsViewProps) {
  if (hasContent(instructions)) return <SanitizedHtml isBlock wrapperCls="mod-page" text={instructions} />
  // With `emptyText` false or '' nothing is seen, since React draws neither.
  return emptyText && <p className="ov-sheet__note">{emptyText}</p>
}
