import type { ReactNode } from 'react'
import { Button, Dialog, DialogTrigger, Heading, OverlayArrow, Popover } from 'react-aria-components'
import { PageLocale } from '#ui-kit/elements/PageLocale.tsx'

/** A question mark that opens an explanation. */
export function HelpMark({ title, children }: { title: string; children: ReactNode }) {
  return (
    <PageLocale>
      <DialogTrigger>
        <Button className="button button-tertiary mod-icon p-icon-question-circle" aria-label={title} />
        <Popover className="ov-report-popover ov-report-help">
          <OverlayArrow className="ov-report-help__arrow" />
          <Dialog>
            <Heading slot="title" level={3} className="popover-title">
              {title}
            </Heading>
            <p className="popover-body">{children}</p>
          </Dialog>
        </Popover>
      </DialogTrigger>
    </PageLocale>
  )
}
