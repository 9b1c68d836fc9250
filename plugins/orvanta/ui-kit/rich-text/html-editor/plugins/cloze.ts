import type { Node } from 'prosemirror-model'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { PROMPT_CLASS } from '#foundation/richText/keptMarkup.ts'
import { HouseIdPool } from '#foundation/users/HouseIdPool.ts'
import { getSelectedText } from '../../core/entities.ts'
import { schema } from '../../core/schema.ts'
import type { HtmlEditor } from '../HtmlEditor.ts'
import type { HtmlEditorPlugin } from '../types.ts'
import { reportFailure } from './reportFailure.ts'

export const MAX_PROMPTS = 6
const SYNC_DELAY = 500

/** Sent from the editor's element, with the prompt map. */
export const PROMPT_TEXT_CHANGE = 'cloze-prompt-text-change'
/** Sent to the document by whoever has a prompt map for an editor. */
export const PROMPT_ANSWER_CHANGE = 'cloze-prompt-answer-change'

export interface ClozePrompt {
  id: string
  metadata: { clozeId: string }
  activityOptions: { correct: boolean; optionText: string }[]
  correct: boolean
  label: string
}

/** By prompt id, in the order of insertion. */
export type PromptMap = Record<string, ClozePrompt>

const keepers = new WeakMap<HtmlEditor, PromptKeeper>()

/** Numbered places for the answers of a cloze question. */
export const cloze: HtmlEditorPlugin = {
  name: 'cloze',
  init: (editor) => void keepers.set(editor, new PromptKeeper(editor)),
  commands: {
    insertClozeAnswer: {
      exec: (editor) => keepers.get(editor)!.insert(),
      canRun: ({ state }) => promptsIn(state.doc).length < MAX_PROMPTS,
    },
  },
  items: {
    Cloze: {
      label: () => lang.elementEditor.htmlTools.Cloze,
      command: 'insertClozeAnswer',
      iconCls: 'p-icon-qt-cloze',
    },
  },
  // A copy of a prompt would share its answers.
  fix(content) {
    const prompts = promptsIn(content.doc)
    const copies = prompts.filter(({ id }, index) => prompts.findIndex((prompt) => prompt.id === id) < index)
    for (const { position } of copies.reverse()) content.delete(position, position + 1)
  },
}

/** @public */
export { cloze as ClozePromptPlugin }

/** The map as it is now, for an owner that can't wait for the event. */
export function readPrompts(editor: HtmlEditor): PromptMap {
  return keepers.get(editor)?.read() ?? {}
}

/** Keeps one editor's prompt map in step with its text. */
class PromptKeeper {
  private readonly editor: HtmlEditor
  private map: PromptMap = {}
  /** An undo brings a prompt back with its answers. */
  private readonly removed: PromptMap = {}
  private timer: ReturnType<typeof setTimeout> | undefined

  constructor(editor: HtmlEditor) {
    this.editor = editor
    this.follow()
    editor.on('afterSetData', () => this.follow())
    editor.on('change', () => {
      this.showLabels()
      clearTimeout(this.timer)
      this.timer = setTimeout(() => this.synchronise(), SYNC_DELAY)
    })
    // Whoever leaves the text may be about to save it.
    editor.on('blur', () => this.timer && this.synchronise())
    document.addEventListener(PROMPT_ANSWER_CHANGE, this.handleAnswerChange)
    editor.on('destroy', () => {
      clearTimeout(this.timer)
      document.removeEventListener(PROMPT_ANSWER_CHANGE, this.handleAnswerChange)
    })
  }

  async insert(): Promise<void> {
    const { editor } = this
    const text = getSelectedText(editor.state)
    try {
      const id = await HouseIdPool.next()
      if (editor.status === 'destroyed' || !editor.getCommand('insertClozeAnswer')?.isEnabled) return
      this.relabel({ ...this.map, [id]: newPrompt(id, text) })
      editor.insertNode(schema.nodes.prompt!.create({ id }))
    } catch (error) {
      reportFailure('cloze -> insert', error)
    }
  }

  private readonly handleAnswerChange = (event: Event): void => {
    const map = (event as CustomEvent<PromptMap | null>).detail ?? {}
    if (promptsIn(this.editor.state.doc).some(({ id }) => id in map)) this.relabel(map)
  }

  read(): PromptMap {
    this.follow()
    return this.map
  }

  private synchronise(): void {
    clearTimeout(this.timer)
    this.timer = undefined
    this.follow()
    this.editor.element.dispatchEvent(new CustomEvent(PROMPT_TEXT_CHANGE, { bubbles: true, detail: this.map }))
  }

  /** Drops the prompts that have left the text and adds those that have come. */
  private follow(): void {
    const ids = promptsIn(this.editor.state.doc).map(({ id }) => id)
    const kept = Object.keys(this.map).filter((id) => ids.includes(id))
    Object.assign(this.removed, this.map)
    const entries = [...new Set([...kept, ...ids])].map((id) => [id, this.removed[id] ?? newPrompt(id, '')])
    this.relabel(Object.fromEntries(entries))
  }

  private relabel(map: PromptMap): void {
    this.map = map
    Object.values(map).forEach((prompt, index) => {
      prompt.label = stringFormat(lang.bank.prompt, index + 1)
    })
    this.showLabels()
  }

  private showLabels(): void {
    for (const input of this.editor.view.dom.querySelectorAll<HTMLInputElement>(`input.${PROMPT_CLASS}`)) {
      input.value = this.map[input.dataset.cloze!]?.label ?? ''
    }
  }
}

export function newPrompt(id: string, optionText: string): ClozePrompt {
  const activityOptions = optionText ? [{ correct: true, optionText }] : []
  return { id: `_tmp${id}`, metadata: { clozeId: id }, activityOptions, correct: false, label: '' }
}

function promptsIn(content: Node): { id: string; position: number }[] {
  const prompts: { id: string; position: number }[] = []
  content.descendants(({ type, attrs }, position) => {
    if (type === schema.nodes.prompt) prompts.push({ id: attrs.id, position })
  })
  return prompts
}
