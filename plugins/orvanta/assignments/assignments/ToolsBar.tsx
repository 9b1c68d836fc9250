import './assignments.css'
import type { ReactNode } from 'react'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { IconButton } from '#ui-kit/elements/buttons/IconButton.tsx'

export interface Tool {
  icon: string
  text: string
  /** Its text is only its tooltip. */
  isIconOnly?: boolean
  /** The page's next step. */
  isMain?: boolean
  disabled?: boolean
  repeats?: boolean
  onClick: () => void
}

type Offered = (Tool | false | undefined)[]

/** The buttons of a builder's toolbar, from its start and from its end. Without any there is no toolbar. */
export function ToolsBar({ start = [], end = [], children }: { start?: Offered; end?: Offered; children?: ReactNode }) {
  if (![...start, ...end, children].some(Boolean)) return null
  return (
    <div className="toolbar-inner ov-tools">
      <div className="toolbar-section">
        {children}
        {start.map(toButton)}
      </div>
      <div className="toolbar-section">{end.map(toButton)}</div>
    </div>
  )
}

function toButton(tool: Offered[number]): ReactNode {
  if (!tool) return null
  const { text, disabled, repeats, onClick } = tool
  const icon = `p-icon-${tool.icon}`
  if (tool.isIconOnly) return <IconButton key={icon} icon={icon} label={text} {...{ disabled, repeats, onClick }} />
  return (
    <Button key={icon} buttonType={tool.isMain ? 1 : 2} icon={icon} text={text} {...{ disabled, repeats, onClick }} />
  )
}
