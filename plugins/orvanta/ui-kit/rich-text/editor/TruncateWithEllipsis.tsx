import type { ComponentProps } from 'react'
import { Folded } from '../../elements/Folded.tsx'
import { Editor } from './Editor.ts'
import { LinkifyPlugin } from './LinkifyPlugin.ts'

export interface TruncateWithEllipsisProps extends Partial<Omit<ComponentProps<typeof Folded>, 'children'>> {}

const PLUGINS = [LinkifyPlugin({ target: '_blank' })]

/** Rich text that is cut to a number of lines until the reader asks for the rest. */
export function TruncateWithEllipsis({ content = '', ...folding }: TruncateWithEllipsisProps) {
  return (
    <Folded content={content} {...folding}>
      <Editor key={content} readOnly content={content} plugins={PLUGINS} />
    </Folded>
  )
}
