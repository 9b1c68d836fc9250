/*
 * Holds the settings for each kind of HTML editor and makes the editors from them. `framed` and
 * `inline` turn a set of settings into a function that takes an element; the first also gives the
 * text a content style, the second manages a toolbar space near the element. Settings are merged
 * from general to particular: text direction, the kind's own, then the caller's. `readOnly` stands
 * among the kinds but only styles the element and returns undefined.
 */
import { LocaleStore } from '#foundation/locale/LocaleStore.ts'
import { generateHouseId } from '#foundation/users/houseIds.ts'
import { parseHtml } from '#foundation/utils/parseHtml.ts'
import { readCss } from '../core/css.ts'
import { afterPress } from '../editor/afterPress.ts'
import type { HtmlEditor } from './HtmlEditor.ts'
import { RichTextEditorSetup } from './RichTextEditorSetup.ts'
import type { HtmlEditorConfig } from './types.ts'

/** Makes the element an editor of the HTML in its `value`. The given settings win over the kind's own. */
export type EditorConfiguration = (element: HTMLElement, settings?: HtmlEditorConfig) => HtmlEditor

/**
 * Derived from the keys below, so a new entry there is a new kind at once. It includes `readOnly`,
 * so whoever makes an editor by kind must expect undefined.
 */
export type EditorKind = keyof typeof EditorConfigurations

/**
 * Each entry is a label, a slash and the CSS families, and semicolons part the entries:
 * 'Arial/Arial, Helvetica, sans-serif' shows as Arial and writes the whole list.
 */
const FONT_NAMES = [
  'Open Sans/Open Sans, sans-serif',
  'Arial/Arial, Helvetica, sans-serif',
  'Century Gothic/century gothic, sans-serif',
  'Comic Sans MS/Comic Sans MS, cursive',
  'Courier New/Courier New, Courier, monospace',
  'Georgia/Georgia, serif',
  'Lucida Sans Unicode/Lucida Sans Unicode, Lucida Grande, sans-serif',
  'Tahoma/Tahoma, Geneva, sans-serif',
  'Times New Roman/Times New Roman, Times, serif',
  'Trebuchet MS/Trebuchet MS, Helvetica, sans-serif',
  'Verdana/Verdana, Geneva, sans-serif',
].join(';')

/**
 * These groups are shared by reference between several kinds. Copy a group before changing it, as
 * LEARNER does with `filter`, or the tools of other editors change too.
 */
const EMPHASIS = ['Bold', 'Italic', 'Underline']
const HISTORY = ['Undo', 'Redo']
const LISTS = ['BulletedList', 'NumberedList']
const ALIGNMENTS = ['JustifyLeft', 'JustifyCenter', 'JustifyRight']
const INSERTS = ['AddResource', 'Table', 'SpecialChar', 'EquationEdit']

/**
 * The base of most framed kinds. `satisfies` checks it but keeps `toolbar` known to be present, so
 * LEARNER can map it and `clozeEditor` can spread it without a test for undefined.
 */
const ASSESSMENT = {
  extraPlugins: 'bulletFix,autogrow,equationedit,addresource,equationpreview,image2,confighelper',
  removePlugins: 'image, autogrow, wordcount',
  toolbar: [EMPHASIS, HISTORY, [...LISTS, ...ALIGNMENTS], INSERTS],
  height: '15rem',
  autoGrow_minHeight: 100,
  maxResourceWidth: 600,
  maxResourceHeight: 250,
  stripLink: true,
  addResourceBrowserLoader: true,
  font_names: FONT_NAMES,
} satisfies HtmlEditorConfig

/**
 * The spread comes first, so that the keys after it replace those of ASSESSMENT; the toolbar and
 * the limits for resources are taken over unchanged.
 */
const PASSAGE: HtmlEditorConfig = {
  ...ASSESSMENT,
  extraPlugins: 'bulletFix,equationedit,addresource,equationpreview,image2,confighelper',
  height: '250px',
  resize_enabled: false,
  autoGrow_minHeight: 200,
}

/** Students have no drive to add from. */
const LEARNER: HtmlEditorConfig = {
  ...ASSESSMENT,
  toolbar: ASSESSMENT.toolbar.map((group) => group.filter((name) => name !== 'AddResource')),
  addResourceBrowserLoader: false,
}

/**
 * A function, so that the locale is asked when an editor is made and not when the module loads.
 */
const direction = () => ({ contentsLangDirection: LocaleStore.isRTL() ? 'rtl' : '' })

/**
 * Later spreads win. `assessmentLearnerMathFormulaEditor` relies on this: its own 'ltr' beats the
 * 'rtl' that `direction` gives in a right-to-left locale.
 */
const framed =
  (own: HtmlEditorConfig, contentStyle = 'mod-large-text'): EditorConfiguration =>
  (element, settings) =>
    injectContentStyle(RichTextEditorSetup.replace(element, { ...direction(), ...own, ...settings }), contentStyle)

/** The toolbar stands before the ancestor of that class, while the editor has the focus. */
const inline =
  (own: HtmlEditorConfig, ancestorClass: string): EditorConfiguration =>
  (element, settings) => {
    // The editor finds its space by id in the document, so each inline editor needs an id of its
    // own. It starts hidden, as the editor has no focus yet.
    const space = Object.assign(document.createElement('div'), { id: generateHouseId(false), hidden: true })
    space.className = 'ov-html-editor__space'
    // Again at each focus: the rows of a list may have been sorted since.
    const place = () => (element.closest(`.${ancestorClass}`) ?? element).before(space)
    // Before the editor is made, so that its frame finds the space in the document from the start.
    place()
    // `settings` comes last, so a caller that passes `sharedSpaces` sends the toolbar elsewhere
    // and this space stays empty.
    const config = { ...direction(), ...own, sharedSpaces: { top: space.id }, ...settings }
    const editor = RichTextEditorSetup.inline(element, config)
    // Serves both events, as it reads the editor's present state instead of being told which event
    // came. If the focus has already returned when a blur is handled, the toolbar stays.
    const followFocus = () => {
      // Moves the space only while it is hidden, so a toolbar in use doesn't jump or get detached
      // under the user.
      if (editor.hasFocus && space.hidden) place()
      space.hidden = !editor.hasFocus || editor.readOnly
    }
    editor.on('focus', () => afterPress(followFocus))
    editor.on('blur', () => afterPress(followFocus))
    // The space lies outside the editor's own elements, so it has to be removed separately.
    editor.on('destroy', () => space.remove())
    return editor
  }

/** The kinds of HTML editor, by the name that bindings and fields ask for. */
export const EditorConfigurations = {
  rubricEditor: framed(
    {
      extraPlugins: 'bulletFix,sharedspace,equationedit,equationpreview,image2,addresource,fontFix,confighelper',
      removePlugins: 'resize,image,autogrow,wordcount',
      sharedSpaces: { top: 'text-tool-container' },
      toolbar: [EMPHASIS, LISTS, ['AddResource', 'EquationEdit', 'SpecialChar']],
      height: '10rem',
      addResourceBrowserLoader: true,
    },
    'mod-base-text',
  ),
  assessmentEditor: framed(ASSESSMENT),
  assessmentPassageEditor: framed(PASSAGE),
  assignmentInstructionsEditor: framed(PASSAGE),
  assignmentResponseEditor: framed(ASSESSMENT),
  passageEditor: framed(ASSESSMENT),
  /** In a narrow panel these are two rows. */
  notes: framed({
    ...ASSESSMENT,
    toolbar: [
      [...EMPHASIS, ...HISTORY, ...LISTS],
      [...ALIGNMENTS, ...INSERTS],
    ],
  }),
  clozeEditor: framed({
    ...ASSESSMENT,
    extraPlugins: `${ASSESSMENT.extraPlugins},cloze`,
    toolbar: [...ASSESSMENT.toolbar, ['Cloze']],
  }),
  learnerNotes: framed(LEARNER),
  assessmentLearnerLongTextEditor: framed(LEARNER),
  assessmentLearnerMathFormulaEditor: framed({
    extraPlugins: 'bulletFix,autogrow,equationedit,equationpreview',
    toolbar: [['EquationEdit']],
    autoGrow_minHeight: 100,
    font_names: FONT_NAMES,
    contentsLangDirection: 'ltr',
  }),
  notebookBuilder: framed({
    ...PASSAGE,
    extraPlugins: 'bulletFix,addresource,equationedit,equationpreview,image2',
    toolbar: [
      ['Format'],
      ['FontSize'],
      ['TextColor', 'BGColor'],
      [...EMPHASIS, 'StrikeThrough'],
      [...LISTS, ...ALIGNMENTS],
      INSERTS,
      HISTORY,
    ],
  }),
  publisherProfileEditor: framed({
    ...ASSESSMENT,
    toolbar: [['Format'], EMPHASIS, HISTORY, [...LISTS, 'Link', ...ALIGNMENTS]],
    stripLink: false,
  }),
  optionEditor: inline(
    {
      extraPlugins: 'bulletFix,sharedspace,addresource,equationedit,equationpreview,image2,confighelper',
      toolbar: [EMPHASIS, [...LISTS, ...ALIGNMENTS], INSERTS],
      maxResourceWidth: 300,
      maxResourceHeight: 125,
      stripLink: true,
      addResourceBrowserLoader: true,
      font_names: FONT_NAMES,
    },
    'option-container',
  ),
  mathFormulaEditor: inline(
    {
      extraPlugins: 'bulletFix,autogrow,sharedspace,equationedit,equationpreview',
      toolbar: [['EquationEdit']],
      stripLink: true,
      font_names: FONT_NAMES,
    },
    'text-box-container',
  ),

  /** Makes no editor: it only gives the element its look, and the caller shows the HTML. */
  readOnly(element: HTMLElement & { value?: string }, _settings?: HtmlEditorConfig): undefined {
    // An absent `value` counts as empty HTML. The element's content isn't touched here.
    element.classList.add('ov-rich-text', 'ov-read-only-text')
    // The selector finds styled elements inside the top-level ones, not the top-level ones
    // themselves. In '<p><span style="font-family: Arial">a</span></p>' the span is found, so no
    // fallback font is set on the element.
    const inner = [...parseHtml(element.value ?? '').querySelectorAll(':scope > * [style]')]
    const hasFamily = inner.some((run) => 'font-family' in readCss(run, ['font-family']))
    if (!hasFamily) element.style.fontFamily = 'Verdana,Geneva,sans-serif'
    return undefined
  },
}

/** Gives the editor's text one of the content styles of `html-editor.css`. */
export function injectContentStyle(editor: HtmlEditor, styleClass?: string): HtmlEditor {
  // Works on the container, which exists once the editor is made. The same editor is returned, so
  // that the call can wrap its making.
  if (styleClass) editor.container.classList.add(styleClass)
  return editor
}
