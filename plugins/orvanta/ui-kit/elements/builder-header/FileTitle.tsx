import clsx from 'clsx'
import { memo } from 'react'

export interface FileTitleProps {
  text?: string
  wrapperCls?: string
  forceDisplay?: boolean
  /** Read by the header around it. */
  layoutRole?: string
}

/** A header's title that can't be changed. */
export const FileTitle = memo(function FileTitle({ text = '', wrapperCls = '', forceDisplay = false }: FileTitleProps) {
  return (
    <span className={clsx('file-title-container', wrapperCls)} style={forceDisplay ? { display: 'flex' } : undefined}>
      <span className="file-title" title={text} data-print-name>
        {text}
      </span>
    </span>
  )
})
