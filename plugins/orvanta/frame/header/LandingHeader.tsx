/*
 * Draws the bar over the main pages and sorts the items into their places. Page links stand in a
 * `nav`, or in mobile mode in a dialog that `PagesMenu` opens, while those with `staysInHeader`
 * move into the bar itself. The items come from the shared `MastHeadItems`, which must hold those
 * of the current user before they are read, so a render that finds another user's fills it first.
 */
import './landing.css'
import clsx from 'clsx'
import { observer } from 'mobx-react-lite'
import { type ReactNode, useRef, useState } from 'react'
import { useLocation } from 'wouter'
import { lang } from '#foundation/locale/lang.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { useCover } from '#foundation/routing/useCover.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { afterPaint } from '#foundation/utils/afterPaint.ts'
import { findPageItem } from './findPageItem.ts'
import { createHeaders, type HeaderItem } from './HeaderNavigation.tsx'
import { headerParts } from './headerParts.ts'
import { MastHeadItems } from './MastHeadItems.ts'

export interface LandingHeaderProps {
  /** Somebody is signed in, whose tools the header shows. */
  hasJewels: boolean
  /** The pages stand in a menu that slides in. */
  mobileMode: boolean
  showSessionButton: boolean
}

/**
 * Looked up by the whole path, so `/reports` gets its class and `/reports/7` gets none.
 */
const PAGE_CLASSES: Record<string, string> = {
  '/setup': 'setup-page',
  '/edit-profile': 'my-account-page',
  '/reports': 'reports-page',
}

/** It brings the event bus along, which no page has to wait for. */
const loadSessionButton = () => afterPaint().then(headerParts.sessionButton)

/** The bar at the top of the main pages. */
export const LandingHeader = observer(function LandingHeader({
  hasJewels,
  mobileMode,
  showSessionButton,
}: LandingHeaderProps) {
  const [path] = useLocation()
  // The boot has made the items of whoever was signed in then; visitors, and who signs in later, get theirs here.
  if (!MastHeadItems.areFor(UserStore.user)) MastHeadItems.init(createHeaders(UserStore.user), UserStore.user)

  const pages = MastHeadItems.getNavigationItems()
  // Searched among all pages, before the hidden ones are filtered out. The first segment decides:
  // `/reports/7` finds the item whose href is `/reports`.
  const pageItem = findPageItem(pages, path)
  // Falsy for all items outside mobile mode, so `links` then holds every visible page and the row
  // of buttons gets none.
  const isInHeader = (item: HeaderItem) => mobileMode && item.staysInHeader
  const toLink = (item: HeaderItem) => (
    <a
      key={item.href}
      className={isInHeader(item) ? 'button cta-button nav-button' : undefined}
      href={toAddress(item)}
      aria-current={item === pageItem ? 'page' : undefined}
    >
      {item.name}
    </a>
  )
  const shownPages = pages.filter(isVisible)
  const links = shownPages.filter((item) => !isInHeader(item)).map(toLink)
  return (
    <header className={clsx('ov-masthead', PAGE_CLASSES[path], hasJewels && 'mod-signed-in')}>
      {mobileMode && <PagesMenu>{links}</PagesMenu>}
      <Logo />
      {!mobileMode && <nav aria-label={lang.core.header.pages}>{links}</nav>}
      <div className="ov-masthead-items">
        {showSessionButton && <Bundle load={loadSessionButton} optional />}
        {shownPages.filter(isInHeader).map(toLink)}
        {MastHeadItems.getMastHeadItems()
          .filter((item) => item.worksUnseen || isVisible(item))
          .map((item, index) => {
            const { itemClass: Item, icon, name, ref: key = index } = item
            // The help topic is that of the page's item, else the first segment of the path:
            // `/drive/3` gives `drive`, and `/` gives an empty string.
            const part = Item && (
              <Item key={key} helpKeyword={pageItem?.helpKeyword ?? path.split('/').find(Boolean) ?? ''} />
            )
            // Such a part passes the filter even when it isn't visible. It stays mounted in a
            // hidden element, so its state and effects outlast the time it is out of sight.
            if (part && item.worksUnseen)
              return (
                <div key={key} hidden={!isVisible(item)}>
                  {part}
                </div>
              )
            if (part) return part
            return (
              <a key={item.href} className={clsx('button', icon)} href={toAddress(item)}>
                {name}
              </a>
            )
          })}
      </div>
    </header>
  )
})

function PagesMenu({ children }: { children: ReactNode }) {
  const menu = useRef<HTMLDialogElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  useCover(isOpen, () => menu.current?.close())
  return (
    <>
      <button
        type="button"
        className="button button-tertiary mod-icon navicon"
        aria-label={lang.core.header.menu}
        title={lang.core.header.menu}
        onClick={() => {
          // The dialog is opened by hand and `isOpen` only follows it. `onClose` sets it back
          // however the dialog was closed, by Escape, by a press or by `useCover`.
          menu.current?.showModal()
          setIsOpen(true)
        }}
      >
        <span className="p-icon-navicon" aria-hidden="true" />
      </button>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: Escape closes a dialog by itself */}
      <dialog
        ref={menu}
        className="ov-masthead-menu"
        aria-label={lang.core.header.pages}
        onClose={() => setIsOpen(false)}
        // A press on a page or beside the menu closes it.
        onClick={({ currentTarget, target }) => {
          // A press on the backdrop has the dialog itself as its target. `closest` also catches a
          // press on an element within a link.
          if (target === currentTarget || (target as Element).closest('a')) currentTarget.close()
        }}
      >
        <nav aria-label={lang.core.header.pages}>{children}</nav>
      </dialog>
    </>
  )
}

function Logo() {
  return (
    <a className="ov-logo" href="#!/">
      <span className="p-icon-logo-orvanta" aria-hidden="true" />
      Orvanta
    </a>
  )
}

/**
 * An item that says nothing about it is visible. A function is asked anew at each render.
 */
const isVisible = ({ visible = true }: HeaderItem) => (typeof visible === 'function' ? visible() : visible)

/**
 * Takes off one leading slash, so `/reports` and `reports` both give `#!/reports`; without an href
 * it is `#!/`.
 */
const toAddress = ({ href = '' }: HeaderItem) => `#!/${href.replace(/^\//, '')}`
