import { autorun, reaction } from 'mobx'
import { HtmlSanitizer } from '#foundation/utils/HtmlSanitizer.ts'
import { holderOf, type ObservableRecord } from '../../legacy/core/ObservableRecord.ts'
import '../math/typesetter.ts'
import { EditorConfigurations } from './EditorConfigurations.ts'
import type { BoundElement, RichTextMarkup } from './richTextBinding.ts'
import type { SourceComponent } from './types.ts'

/** A burst of changes in the model reaches the editor as one. */
const UPDATE_DELAY = 100

/** Keeps an editor on the element and a field of the model equal. Gives back the function that ends it. */
export function bindEditor(element: BoundElement, model: ObservableRecord, markup: RichTextMarkup): () => void {
  const read = () => String(model.get(markup.value) ?? '')
  const isDisabled = () => Boolean(markup.disabled && model.get(markup.disabled))
  const first = read()
  element.value = first
  const editor = EditorConfigurations[markup.editor]?.(element, { placeholder: element.dataset.placeholder })
  if (!editor) {
    // Draws again when the typesetter has come.
    return autorun(() => {
      element.innerHTML = HtmlSanitizer.sanitize(first)
    })
  }
  element.richTextEditor = editor
  element.sourceData = model.get('data')
  editor.sourceComponent = findSourceComponent(model)
  editor.frame.draw()

  let written: string | undefined
  let pending: ReturnType<typeof setTimeout> | undefined
  editor.on('change', () => {
    if (pending) return
    written = editor.getData({ stripLink: editor.config.stripLink })
    model.set(markup.value, written)
  })
  const handleModelChange = (html: string) => {
    const isOwn = html === written
    written = undefined
    if (isOwn || (html !== '' && html === model.get('data.lastBlob.content'))) return
    clearTimeout(pending)
    pending = setTimeout(() => {
      editor.setData(read())
      editor.resetUndo()
      pending = undefined
    }, UPDATE_DELAY)
  }
  const ends = [
    reaction(read, handleModelChange),
    reaction(isDisabled, (readOnly) => editor.setReadOnly(readOnly), { fireImmediately: true }),
  ]
  return () => {
    clearTimeout(pending)
    for (const end of ends) end()
    editor.sourceComponent = undefined
    editor.destroy()
    element.richTextEditor = undefined
  }
}

/** The model if it can show panels, or else the outermost of its holders that can. */
function findSourceComponent(model: ObservableRecord): SourceComponent | undefined {
  const holders: ObservableRecord[] = []
  for (let holder = holderOf(model); holder; holder = holderOf(holder)) holders.unshift(holder)
  const canPrompt = (record: object): record is SourceComponent =>
    'prompt' in record && typeof record.prompt === 'function'
  return ([model, ...holders] as object[]).find(canPrompt)
}
