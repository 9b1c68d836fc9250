/*
 * Two dropdown buttons for the text bar, one for the font and one for its size, each showing the
 * value in force and listing the values to choose from. A choice goes through the inherited
 * `changeText` into the open text or the selected ones, and is kept in the item's state with the
 * id of the text it was made for. What a button shows comes from that choice, the selection or the
 * stored default. After a redraw the value in force is stored as the default for new text, but
 * only while `setsDefault` allows it.
 */
import clsx from 'clsx'
import type { CSSProperties, ReactNode } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { EditorStateStore } from '#lesson/stage/views/EditorStateStore.ts'
import {
  CUSTOM_STYLES,
  currentStyles,
  getDefaultTextStyle,
  retrieveCustomStyle,
  setDefaultTextStyle,
  setInlineStyle,
} from '#ui-kit/rich-text/core/RichTextStyles.ts'
import { splitStyle } from '#ui-kit/rich-text/core/styleNames.ts'
import { defineTool } from '../base/defineTool.ts'
import { keepFocus, type ToolButtonProps } from '../base/ToolItem.tsx'
import { selectedTexts } from './selectedTexts.ts'
import { TextToolItem } from './TextToolItem.tsx'

interface FontChoice {
  name: string
  /** As a style has it. */
  value: string
  look?: CSSProperties
}

/**
 * The value differs from the name where a style needs another one: "Lucida Sans" is stored as
 * "Lucida Sans Unicode". Lists of names are mapped through an arrow function, as `map` would
 * otherwise pass the index as the value.
 */
const family = (name: string, value = name): FontChoice => ({ name, value, look: { fontFamily: value } })
/**
 * An empty size gives a blank name that matches no choice in the list, so none is marked.
 */
const size = (pixels: number | ''): FontChoice => ({ name: String(pixels), value: `${pixels}px` })

const OPEN_SANS = family('Open Sans')

const FAMILIES = [
  OPEN_SANS,
  ...['Arial', 'Century Gothic', 'Comic Sans MS', 'Courier New', 'Georgia'].map((name) => family(name)),
  family('Lucida Sans', 'Lucida Sans Unicode'),
  ...['Tahoma', 'Times New Roman', 'Trebuchet MS'].map((name) => family(name)),
  family('Verdana', 'Verdana, Geneva, sans-serif'),
]

const SIZES = [8, 10, 12, 14, 16, 18, 20, 24, 30, 36, 48, 60, 72, 96].map(size)

/**
 * A button that names a value of its `inlineStyle` and opens the list of all. It shows what was picked until another text
 * comes.
 */
class FontItem extends TextToolItem<{ choices?: FontChoice[] }, { picked?: FontChoice; pickedFor?: string }> {
  /**
   * Picks, caret moves and text changes all end in a redraw, so the default is kept up here. An
   * empty value is skipped, so it doesn't wipe the default.
   */
  override componentDidUpdate(): void {
    if (this.current && this.setsDefault) setDefaultTextStyle(this.property, this.current)
  }

  override renderButton(buttonProps: ToolButtonProps): ReactNode {
    const { name, look } = this.shown
    return (
      <button type="button" {...buttonProps} aria-label={`${buttonProps.title} ${name}`.trim()}>
        <span className="ov-cut" style={look}>
          {name}
        </span>
      </button>
    )
  }

  override renderOptions(): ReactNode {
    return this.props.choices?.map((choice) => (
      <button
        key={choice.value}
        type="button"
        role="menuitemradio"
        aria-checked={choice.name === this.shown.name}
        className={clsx('list-item menu-item', choice.name === this.shown.name && 'selected')}
        style={choice.look}
        onMouseDown={keepFocus}
        onClick={() => this.pick(choice)}
      >
        {choice.name}
      </button>
    ))
  }

  /** What new text gets. */
  protected get current(): string | number {
    return ''
  }

  protected get shown(): FontChoice {
    return OPEN_SANS
  }

  protected get property(): string {
    return this.props.inlineStyle ?? ''
  }

  /** The value at the selection, if it has one. */
  protected get selected(): string | undefined {
    const style = this.editorState && retrieveCustomStyle(currentStyles(this.editorState), this.property)
    return splitStyle(style ?? '')[1]?.replaceAll('"', '')
  }

  /**
   * A pick holds while its text is still the current one, or while there is no text at all. One
   * made with nothing selected is dropped once a text is selected, as its `pickedFor` is
   * undefined.
   */
  protected get picked(): FontChoice | undefined {
    const { picked, pickedFor } = this.state
    return !this.textId || this.textId === pickedFor ? picked : undefined
  }

  protected pick(picked: FontChoice): void {
    this.changeText((state) => setInlineStyle(state, this.property, picked.value))
    this.setState({ picked, pickedFor: this.textId })
  }

  private get textId(): string | undefined {
    return EditorStateStore.editingId ?? selectedTexts(this.props.selectedComponents)[0]?.id
  }
}

export class FontFamily extends defineTool(FontItem, 'FontFamily', {
  text: lang.tools.text.family,
  inlineStyle: CUSTOM_STYLES.FONT_FAMILY,
  choices: FAMILIES,
  hasDropdown: true,
  wrapperCls: 'font-select',
  dropdownCls: 'font-family-list',
  dropdownWrapperCls: 'font-family-dropdown',
}) {
  protected override get current(): string {
    return this.picked?.value ?? this.selected ?? String(getDefaultTextStyle(this.property) ?? '')
  }

  protected override get shown(): FontChoice {
    // Matches on a part of the value, so "Verdana" finds "Verdana, Geneva, sans-serif". An empty
    // value is part of every string and gives the first family, Open Sans.
    return FAMILIES.find(({ value }) => value.includes(this.current)) ?? OPEN_SANS
  }
}

export class FontSize extends defineTool(FontItem, 'FontSize', {
  text: lang.tools.text.size,
  inlineStyle: CUSTOM_STYLES.FONT_SIZE,
  choices: SIZES,
  hasDropdown: true,
  wrapperCls: 'font-size-select',
  dropdownCls: 'font-size-list',
  dropdownWrapperCls: 'font-size-dropdown',
}) {
  protected override get current(): number | '' {
    const { selected } = this
    // Points become pixels: 18pt is 18 * 96 / 72 = 24. A value without a leading number gives NaN,
    // which turns into the blank size.
    if (selected) return Math.round(Number.parseInt(selected, 10) * (selected.includes('pt') ? 96 / 72 : 1)) || ''
    if (this.props.toolProps?.editingCardNotes) return ''
    return Number.parseInt(String(getDefaultTextStyle(this.property)), 10) || ''
  }

  protected override get shown(): FontChoice {
    return this.picked ?? size(this.current)
  }

  /**
   * `current` doesn't look at the pick here, so the redraw alone wouldn't store a size picked with
   * no text at hand.
   */
  protected override pick(picked: FontChoice): void {
    // Also for the next text, when none is being edited.
    setDefaultTextStyle(this.property, Number(picked.name))
    super.pick(picked)
  }
}
