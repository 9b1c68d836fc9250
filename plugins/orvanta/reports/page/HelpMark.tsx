/*
 * Renders an icon button that opens a popover with a heading and a text.
 */
import type { ReactNode } from 'react'
import { Button, Dialog, DialogTrigger, Heading, OverlayArrow } from 'react-aria-components'
import { CoveringPopover } from '#ui-kit/elements/CoveringPopover.tsx'
import { PageLocale } from '#ui-kit/elements/PageLocale.tsx'

/** A question mark that opens an explanation. */
export function HelpMark({ title, children }: { title: string; children: ReactNode }) {
  // The title is used twice: as the name of the button, which shows only an icon, and as the
  // heading in the dialog. It should therefore make sense without the explanation beside it.
  return (
    <PageLocale>
      <DialogTrigger>
        <Button className="button button-tertiary mod-icon p-icon-question-circle" aria-label={title} />
        <CoveringPopover className="ov-report-popover ov-report-help">
          <OverlayArrow className="ov-report-help__arrow" />
          <Dialog>
            <Heading slot="title" level={3} className="popover-title">
              {title}
            </Heading>
            <p className="popover-body">{children}</p>
          </Dialog>
        </CoveringPopover>
      </DialogTrigger>
    </PageLocale>
  )
}
