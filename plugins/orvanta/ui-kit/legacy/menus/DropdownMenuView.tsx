import clsx from 'clsx'
import type { MouseEvent, ReactNode } from 'react'
import { MEDIA_QUERIES } from '#foundation/components/MEDIA_QUERIES.ts'
import { SEPARATOR } from '../../elements/buttons/MenuItemFilter.ts'
import { PopoverMenu } from '../../elements/buttons/PopoverMenu.tsx'
import { mirrored, placeDropdown } from '../../elements/buttons/placeDropdown.ts'
import { bind } from '../binders/binders.tsx'
import { LegacyView, type Plugin } from '../core/LegacyView.tsx'

export interface MenuEntry {
  id?: string
  /** "-" parts the entries. */
  text: string
  /** Icon class. */
  icon?: string
  /** A heading, which can't be chosen. */
  type?: 'header' | (string & {})
  /** A name for what the entry does, written into the page. */
  event?: string
  /** For whoever listens to the menu. */
  action?: unknown
  isToggle?: boolean
  /** Whether the toggle is open. */
  toggleStatus?: () => boolean
  /** The menu stays open after a click. */
  preventHide?: boolean
}

interface DropdownMenuOptions {
  dataSource?: MenuEntry[]
  customCls?: string
  align?: 'left' | 'right'
  header?: string
  hideOnScroll?: boolean
  scrollingContainer?: Element
}

/** A menu that belongs to whatever opens it. A click outside hides it. */
export class DropdownMenuView extends LegacyView {
  declare dataSource: MenuEntry[]
  declare customCls: string
  declare align: 'left' | 'right'
  declare header?: string
  declare hideOnScroll: boolean
  declare scrollingContainer?: Element
  /** What the menu was opened by. */
  declare currentTarget?: Element
  declare isOpenedByKey: boolean
  declare visible: boolean
  declare menuDOM?: HTMLElement

  override get EVENTS() {
    return { ...super.EVENTS, MENU_SELECTION_CHANGED: 'menu:selection:changed' }
  }

  override get defaultPlugins(): Plugin[] {
    return [{ type: 'click', loader: () => import('./ClickOutsidePlugin.ts') }]
  }

  override init({ dataSource = [], ...options }: DropdownMenuOptions): void {
    super.init({ customCls: '', align: 'left', hideOnScroll: false, visible: false, ...options })
    // Kept as they are: listeners compare the chosen entry with their own.
    this.dataSource = dataSource
    const handleResize = this.proxy(this._onWindowResized)
    window.addEventListener('resize', handleResize)
    this.untilDestroyed(() => window.removeEventListener('resize', handleResize))
  }

  override afterRender(): void {
    super.afterRender()
    const { scrollingContainer } = this
    const handleScroll = this.proxy(this._onDocumentScroll)
    scrollingContainer?.addEventListener('scroll', handleScroll)
    this.untilDestroyed(() => scrollingContainer?.removeEventListener('scroll', handleScroll))
  }

  setDataSource(entries: MenuEntry[]): void {
    this.dataSource = entries
  }

  /** The menu floats over everything, whatever layer its owner names. */
  async show(opener: Element, _layer?: unknown): Promise<void> {
    await this.render()
    if (this.isDestroyed) return
    this.currentTarget = opener
    this.isOpenedByKey = Boolean(this.opener?.matches(':focus-visible'))
    this.set('visible', true)
  }

  private get opener(): HTMLElement | undefined {
    return (this.currentTarget?.closest('button') ?? this.currentTarget) as HTMLElement | undefined
  }

  hide(): void {
    if (!this.visible) return
    // Its place in the page stays, and isn't where the keyboard goes on.
    if (this.menuDOM?.contains(document.activeElement)) this.opener?.focus({ preventScroll: true })
    this.set('visible', false)
    this.currentTarget = undefined
  }

  /** The menu follows its opener by itself. */
  _onDocumentScroll(): void {
    if (this.hideOnScroll) this.hide()
  }

  _onWindowResized(): void {
    // The page's resolution is known only after this event.
    if (!matchMedia(MEDIA_QUERIES.LARGE).matches) this.hide()
  }

  _onMenuClick(item: MenuEntry, originalEvent: MouseEvent): void {
    originalEvent.preventDefault()
    if (!item.preventHide) this.hide()
    this.trigger(this.EVENTS.MENU_SELECTION_CHANGED, { item, originalEvent })
  }

  override destroy(): void {
    this.hide()
    super.destroy()
  }

  override _tplContent(): ReactNode {
    const { opener: anchor, header } = this
    if (!this.visible || !anchor) return null
    return (
      <PopoverMenu
        anchor={() => anchor.getBoundingClientRect()}
        place={this.align === 'right' ? mirrored(placeDropdown) : placeDropdown}
        className={clsx('dropdown-menu create-menu', this.customCls)}
        focusFirst={this.isOpenedByKey}
        onClose={() => this.hide()}
      >
        <div role="menu" className="dropdown-menu-list" {...bind(this, { element: 'menuDOM' })}>
          {header && <Heading text={header} />}
          {this.dataSource.map((item, index) => this._menuItemTemplate(item, index))}
        </div>
      </PopoverMenu>
    )
  }

  _menuItemTemplate(item: MenuEntry, key: number): ReactNode {
    const { text, icon, event, isToggle, toggleStatus } = item
    if (item.type === 'header') return <Heading key={key} text={text} />
    if (text === SEPARATOR) return <hr key={key} className="divider" />
    return (
      <button
        key={key}
        type="button"
        role="menuitem"
        tabIndex={-1}
        name={text}
        className="list-item"
        data-menu-event={event}
        aria-expanded={isToggle ? Boolean(toggleStatus?.()) : undefined}
        onClick={(click) => this._onMenuClick(item, click)}
      >
        {icon && <span className={icon} />}
        <span className="ov-grow">{text}</span>
        {isToggle && <span className={toggleStatus?.() ? 'p-icon-caret-up' : 'p-icon-caret-down'} />}
      </button>
    )
  }
}

const Heading = ({ text }: { text: string }) => (
  <div role="presentation" className="dropdown-header">
    {text}
  </div>
)
