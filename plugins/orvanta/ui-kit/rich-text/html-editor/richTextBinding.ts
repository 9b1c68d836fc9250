import type { ObservableRecord } from '../../legacy/core/ObservableRecord.ts'
import type { EditorKind } from './EditorConfigurations.ts'
import type { HtmlEditor } from './HtmlEditor.ts'
import { reportFailure } from './plugins/reportFailure.ts'

export interface RichTextMarkup {
  editor: EditorKind
  /** Path of the HTML. */
  value: string
  /** Path of a flag that makes the editor read-only. */
  disabled?: string
}

export interface BoundElement extends HTMLElement {
  /** The HTML as it was when the element was bound. */
  value?: string
  richTextEditor?: HtmlEditor
  sourceData?: unknown
}

/** The `ref` that makes an element an editor for as long as it stands in the page. */
export function richTextRef(model: ObservableRecord, markup: RichTextMarkup): (element: Element | null) => void {
  let bound: Element | null = null
  let end: (() => void) | undefined
  return (element) => {
    end?.()
    end = undefined
    bound = element
    if (!element) return
    import('./bindEditor.ts')
      .then(({ bindEditor }) => {
        if (bound === element && !end) end = bindEditor(element as BoundElement, model, markup)
      })
      .catch((error: unknown) => reportFailure('richTextBinding -> load', error))
  }
}
