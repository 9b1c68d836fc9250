/*
 * Samples for trying the rich text fields, the older bindings to them and the math views by hand.
 * Where a sample has a Source, one piece of state holds the HTML: typing in the field updates the
 * textarea, and typing in the textarea goes back into the field. Callbacks go through log, which
 * takes a name first and then the value, so log('onInsert') can be passed on as a handler.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react'
import { Button } from '../elements/buttons/Button.tsx'
import { ObjectTypeLabels } from '../elements/ObjectTypeLabels.tsx'
import type { Gallery, Log } from '../gallery/gallery.ts'
import { bind } from '../legacy/binders/binders.tsx'
import { LegacyView } from '../legacy/core/LegacyView.tsx'
import { ViewSlot } from '../legacy/core/ViewSlot.tsx'
import { SanitizedHtml } from '../media/SanitizedHtml.tsx'
import { convertToHTML } from './core/convertToHTML.ts'
import { createEditorState } from './core/createEditorState.ts'
import { PluginEditor } from './core/PluginEditor.tsx'
import { STORED_FORMS } from './core/storedForms.ts'
import * as Kit from './editor/RichTextKit.ts'
import { EditorConfigurations } from './html-editor/EditorConfigurations.ts'
import { PROMPT_TEXT_CHANGE, type PromptMap } from './html-editor/plugins/cloze.ts'
import { RichTextField, type RichTextFieldProps } from './html-editor/RichTextField.tsx'
import { EquationEditorDialog } from './math/EquationEditorDialog.tsx'
import { MathTypesetView } from './math/MathTypesetView.tsx'

/**
 * Kept outside the samples, so that each render hands over the same array.
 */
const TOOLS = [
  [Kit.TextBold, Kit.TextItalic, Kit.TextUnderline],
  [Kit.TextBulletList, Kit.TextNumberList],
  [Kit.RichTextIndent],
  [Kit.TextFormula, Kit.Attachment],
]

/**
 * A paragraph of 960 characters, 16 times 60, to run well past the two lines that
 * TruncateWithEllipsis is given below.
 */
const COMMENT = `<p>${'Leaves need light, water and air; read more at example.org. '.repeat(16)}</p>`
/**
 * Replaces only the first a1 in the stored prompt, so the id must come before any other a1 in that
 * text.
 */
const prompt = (id: string) => STORED_FORMS.prompt.replace('a1', id)

/**
 * An older view with a rich text field bound to its `text`. The binding names the property as a
 * string, so renaming `text` means changing it there too.
 */
class NoteView extends LegacyView {
  /**
   * Only declared, since a real class field would be set to undefined after the base constructor
   * has run, wiping out a value set there.
   */
  declare text: string | undefined

  /**
   * Renders a panel inside this sample instead of elsewhere on the page, and destroys it once it
   * reports its disposal.
   */
  prompt(panel: LegacyView): void {
    panel.bind('dispose', () => panel.destroy())
    void panel.render(this.element?.querySelector('.gallery-editors'))
  }

  override _tplContent(): ReactNode {
    // An emptied textarea is stored as undefined rather than as an empty string, and shown as an
    // empty one again.
    return (
      <div className="gallery-editors">
        <div {...bind(this, { richTextBinding: { editor: 'notebookBuilder', value: 'text' } })} />
        <Source html={this.text ?? ''} onChange={(html) => this.set('text', html || undefined)} />
      </div>
    )
  }
}

const gallery: Gallery = {
  // The same HTML is shown four ways: in the editor, as source, in a read-only editor and as
  // sanitized markup, so differences between them stand out.
  Editor: function EditorSample({ log }) {
    const [html, setHtml] = useState('')
    // Only changes made in the editor are logged; the textarea sets the state directly.
    const handleChange = (next: string) => {
      log('onChange')(next)
      setHtml(next)
    }
    return (
      <div className="gallery-editors">
        <Kit.Editor content={html} placeholder="Write a question" tools={TOOLS} onChange={handleChange} />
        <Source html={html} onChange={setHtml} />
        <Kit.Editor readOnly content={html} />
        <SanitizedHtml isBlock wrapperCls="gallery-shown" text={html} />
      </div>
    )
  },
  RichTextField: function RichTextFieldSample({ log }) {
    const [html, setHtml] = useState('')
    // This field hands over an object with getData, not the HTML itself as Kit.Editor does.
    const handleChange = ({ getData }: { getData: () => string }) => {
      log('onChange')(getData())
      setHtml(getData())
    }
    return (
      <div className="gallery-editors">
        <RichTextField editor="publisherProfileEditor" placeholder="About you" value={html} onChange={handleChange} />
        <Source html={html} onChange={setHtml} />
      </div>
    )
  },
  richTextBinding: () => (
    <ViewSlot
      className="gallery-wide"
      onMount={(element) => {
        // Made here because the view needs an element to render into. The returned function
        // destroys the view, which React wouldn't do for it.
        const view = new NoteView({ text: '<p>Notes</p>' })
        void view.render(element)
        return () => view.destroy()
      }}
    />
  ),
  // Two fields with prompts of different ids, logged under the names first and second, so the log
  // tells which field a change came from.
  clozeEditor: ({ log }) => (
    <div className="gallery-editors">
      <ClozeField name="first" value={prompt('a1') + prompt('a2')} log={log} />
      <ClozeField name="second" value={prompt('b1')} log={log} />
    </div>
  ),
  rubricEditor: () => (
    <div className="gallery-editors">
      <div id="text-tool-container" />
      <RichTextField editor="rubricEditor" rows={1} placeholder="Level" />
      <RichTextField editor="rubricEditor" rows={3} placeholder="Description" />
    </div>
  ),
  optionEditor: ({ log }) => (
    <div className="gallery-editors">
      <div className="option-container">
        <RichTextField editor="optionEditor" placeholder="Answer" changeTimeout={400} onChange={logData(log)} />
      </div>
      <div className="text-box-container">
        <RichTextField editor="mathFormulaEditor" aria-label="Formula" value={STORED_FORMS.formula} />
      </div>
    </div>
  ),
  colorPicker: function ColorPickerSample({ log }) {
    const element = useRef<HTMLDivElement>(null)
    // Depends on log: if another one is passed, the editor is destroyed and built anew, and what
    // was typed is lost.
    useEffect(() => {
      // A div has no value of its own. Object.assign sets one and returns the same element, so the
      // editor gets the div with its text.
      const editor = EditorConfigurations.notes(
        Object.assign(element.current!, { value: 'Bold acts on all of this.' }),
        {
          extraPlugins: 'colorPicker,formatAll',
          toolbar: [
            ['Bold', 'JustifyCenter'],
            ['TextOutline', 'TextFill'],
          ],
          rows: 1,
        },
      )
      for (const name of ['outline', 'fill']) editor.on(name, ({ data }) => log(name)(data))
      return () => editor.destroy()
    }, [log])
    return <div ref={element} className="gallery-wide" />
  },
  PluginEditor: function PluginEditorSample({ log }) {
    // The initial state comes from a function, so it is created on the first render and not again
    // on each keystroke.
    const [state, setState] = useState(() => createEditorState('', { autoList: true }))
    return (
      <PluginEditor
        className="gallery-wide form-control"
        aria-label="Card text"
        placeholder="Begin a line with - or 1."
        editorState={state}
        onChange={setState}
        onBlur={() => log('onBlur')(convertToHTML(state))}
      />
    )
  },
  // The text goes into the textarea first, and a button then replaces it with the chosen editor.
  // So the editor mounts with all of the text at once, which shows how it opens a long one. There
  // is no way back but to mount the sample again.
  longText: function LongTextSample() {
    const [html, setHtml] = useState('')
    const [kind, setKind] = useState('')
    return (
      <div className="gallery-editors">
        {!kind && <Source html={html} onChange={setHtml} />}
        {!kind &&
          ['Editor', 'RichTextField'].map((name) => (
            <Button key={name} text={`Open in ${name}`} action={() => setKind(name)} />
          ))}
        {kind === 'Editor' && (
          <Kit.Editor content={html} aria-label="Text" tools={TOOLS} alwaysShowToolbar onChange={setHtml} />
        )}
        {kind === 'RichTextField' && <RichTextField value={html} onChange={({ getData }) => setHtml(getData())} />}
      </div>
    )
  },
  FormEditor: ({ log }) => (
    <div className="gallery-wide">
      <Kit.FormEditor id="summary" label="Summary" content={STORED_FORMS.lists} formOnChange={log('formOnChange')} />
    </div>
  ),
  TruncateWithEllipsis: () => <Kit.TruncateWithEllipsis content={COMMENT} lines={2} />,
  // A JSX attribute takes backslashes as they are; as a JavaScript string, \f and \b would turn
  // into control characters.
  MathTypesetView: () => <MathTypesetView isBlock math="x=\frac{-b\pm\sqrt{b^2-4ac}}{2a}" />,
  // The dialog is mounted only while open, so each opening starts from x^2 again. Inserting is
  // only logged here; closing is left to onClose.
  EquationEditorDialog: function EquationEditorDialogSample({ log }) {
    const [isOpen, setOpen] = useState(false)
    return (
      <>
        <Button text="Edit x^2" action={() => setOpen(true)} />
        {isOpen && <EquationEditorDialog content="x^2" onInsert={log('onInsert')} onClose={() => setOpen(false)} />}
      </>
    )
  },
  ObjectTypeLabels: () =>
    ['LESSON', 'ASSESSMENT', 'ASSIGNMENT', 'COURSE', 'PDF', 'FOLDER', 'PNG', 'MP3', 'URL', 'OTHER'].map((type) => {
      const name = ObjectTypeLabels.platformTypeToLabelName(type)
      return (
        <ObjectTypeLabels.ObjectLabel key={type} name={name}>
          {name}
        </ObjectTypeLabels.ObjectLabel>
      )
    }),
}

export default gallery

/**
 * Defined below the gallery that uses it, which works because the samples run only once the whole
 * module has been evaluated.
 */
const logData =
  (log: Log): RichTextFieldProps['onChange'] =>
  ({ getData }) =>
    log('onChange')(getData())

/** The stored form, to look at and to hand in. */
function Source({ html, onChange }: { html: string; onChange: (html: string) => void }) {
  return (
    <textarea
      className="form-control ov-small"
      aria-label="Stored HTML"
      dir="ltr"
      value={html}
      onChange={({ target }) => onChange(target.value)}
    />
  )
}

function ClozeField({ name, value, log }: { name: string; value: string; log: Log }) {
  // The changed prompts arrive as a DOM event on the field's element, so the listener can be added
  // only when the instance is ready.
  const listen: RichTextFieldProps['onInstanceReady'] = (_, { element }) =>
    element.addEventListener(PROMPT_TEXT_CHANGE, (event) => {
      // The detail is a map of prompts; only their ids are logged.
      log(name)(Object.values((event as CustomEvent<PromptMap>).detail).map(({ metadata }) => metadata.clozeId))
    })
  return <RichTextField editor="clozeEditor" aria-label={name} rows={2} value={value} onInstanceReady={listen} />
}
