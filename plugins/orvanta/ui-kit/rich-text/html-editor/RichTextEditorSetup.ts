import { HtmlEditor } from './HtmlEditor.ts'
import { addresource } from './plugins/addresource.ts'
import { bulletFix } from './plugins/bulletFix.ts'
import { cloze } from './plugins/cloze.ts'
import { colorPicker } from './plugins/colorPicker.tsx'
import { equationedit } from './plugins/equationedit.ts'
import { fontFix } from './plugins/fontFix.ts'
import { formatAll } from './plugins/formatAll.ts'
import { basics } from './tools/basics.ts'
import { contextmenu } from './tools/contextmenu.tsx'
import { formats } from './tools/formats.tsx'
import { image2 } from './tools/image2.tsx'
import { link } from './tools/link.tsx'
import { specialchar } from './tools/specialchar.tsx'
import { table } from './tools/table.tsx'
import type { HtmlEditorConfig, HtmlEditorPlugin } from './types.ts'

/** What the frame or the core does when it is switched on. */
const switches = (...names: string[]) => names.map((name) => ({ name }))

/** Every editor has these unless it removes them. */
const BUILT_IN: HtmlEditorPlugin[] = [basics, formats, specialchar, table, link, contextmenu, ...switches('resize')]

/** In the order in which they act, however a configuration lists them. */
const EXTRA: HtmlEditorPlugin[] = [
  image2,
  ...switches('autogrow', 'sharedspace', 'confighelper', 'equationpreview'),
  addresource,
  fontFix,
  bulletFix,
  colorPicker,
  formatAll,
  cloze,
  equationedit,
]

/** Makes HTML editors. Screens get theirs from `EditorConfigurations`. */
export const RichTextEditorSetup = {
  /** With its own toolbar and height. */
  replace: (element: HTMLElement, config: HtmlEditorConfig) => create(element, config, true),
  /** As high as its text; the toolbar shows while it has the focus. */
  inline: (element: HTMLElement, config: HtmlEditorConfig) => create(element, config, false),
}

function create(element: HTMLElement, config: HtmlEditorConfig, isFramed: boolean): HtmlEditor {
  const [extra, removed] = [config.extraPlugins, config.removePlugins].map((names) => names?.split(/\s*,\s*/) ?? [])
  const plugins = [...BUILT_IN, ...EXTRA.filter(({ name }) => extra!.includes(name))]
  const toolbar = config.toolbar?.map((group) => group.filter((name) => !config.disabledTools?.includes(name)))
  const effective = plugins.filter(({ name }) => !removed!.includes(name))
  return new HtmlEditor(element, { ...config, toolbar }, effective, isFramed)
}
