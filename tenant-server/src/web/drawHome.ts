import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { QUICK_LINKS } from '#marketplace/home/quick-links/QUICK_LINKS.ts'
import core from '#strings/en-US/core.json'
import spotlight from '#strings/en-US/elementMarketplaceSpotlight.json'
import homepage from '#strings/en-US/homepage.json'
import tws from '#strings/en-US/tws.json'
import { drawnPage, drawnWords } from './drawnPage.ts'

/** What the application's document tells of its user. */
export interface HomeFacts {
  userType?: string
  permissions?: readonly string[]
}

/** What it tells of the school. */
export type Features = readonly { id: string }[]

/** Where the header's pages stand in a menu. */
const SMALL = '(max-width: 649px)'
/** Where all tiles have their full size. */
const WIDE = '(min-width: 1150px) and (min-device-aspect-ratio: 1/1) and (min-device-height: 450px)'

/**
 * The home page's top as the application will first show it, on phones and on wide screens: its heading stands before any code
 * is there. Without a user it is a visitor's. Students go on to their classes, under the same header on phones.
 */
export async function drawHome(
  language: string | undefined,
  user?: HomeFacts,
  features: Features = [],
): Promise<string> {
  const { title } = await drawnWords(language, homepage.banner, 'homepage.banner.')
  const words = { title, ...(await drawnWords(language, core.header, 'core.header.')) }
  const header = (first: string, pages = '') => `<header class="ov-masthead${user ? ' mod-signed-in' : ''}">${first}
<a class="ov-logo" href="#!/"><span class="p-icon-logo-orvanta" aria-hidden="true"></span>Orvanta</a>
${pages}<div class="ov-masthead-items"></div></header>`
  const page = (media: string, top: string, content: string) => `<div class="landing-page" data-media="${media}">${top}
<main class="landing-body module-wrapper"><div class="ov-homepage">${content}</div></main></div>`

  const search = await drawnWords(language, spotlight.search, 'elementMarketplaceSpotlight.search.')
  const menu = `<button type="button" class="button button-tertiary mod-icon navicon" aria-label="${words.menu}" title="${words.menu}" data-press=".navicon"><span class="p-icon-navicon" aria-hidden="true"></span></button>`
  const heading = `<h1 class="ov-hidden-label">${title}</h1><section class="ov-marketplace-spotlight"><div class="ov-marketplace-spotlight__search"><h2>${search.title}</h2></div></section>`
  const small = page(SMALL, header(menu), user?.userType === 'STUDENT' ? '' : heading)
  const pages = await drawPages(language, user, features)
  const wide = pages
    ? page(
        WIDE,
        header('', `<nav aria-label="${words.pages}">${pages}</nav>`),
        `<nav class="ov-homepage-banner${user ? ' mod-daily' : ''}" aria-labelledby="drawn-title"><h1 id="drawn-title">${title}</h1><ul class="ov-quicklink-navigation">${await drawTools(language, !user)}</ul></nav>`,
      )
    : ''
  return `${drawnPage(language, small + wide, true)}<script>(${leaveElsewhere})(document.querySelector('.ov-drawn'))</script>`
}

/** The links of a visitor's or a teacher's header. Nothing for whoever sees other pages or tools there. */
async function drawPages(language: string | undefined, user: HomeFacts | undefined, features: Features) {
  const { userType, permissions = [] } = user ?? {}
  const isUsual =
    !user ||
    (userType === 'STAFF' &&
      ['CLASS_MANAGE', 'LESSON_ACCESS', 'ASSESSMENT_ACCESS'].every((code) => permissions.includes(code)))
  const has = (id: string) => features.some((feature) => feature.id === id)
  if (!isUsual || !has(FEATURES.CLOUD) || !has(FEATURES.MARKETPLACE.STOREFRONT)) return undefined
  const { home, classes, drive, storefront } = tws.header
  const names = await drawnWords(language, { home, classes, drive, storefront }, 'tws.header.')
  const own = `<a href="#!/class">${names.classes}</a><a href="#!/drive">${names.drive}</a>`
  return `<a href="#!/" aria-current="page">${names.home}</a>${user ? own : ''}<a href="#!/marketplace">${names.storefront}</a>`
}

/** A visitor has no drive for what the builders make. */
async function drawTools(language: string | undefined, isVisitor: boolean): Promise<string> {
  const tools = await drawnWords(language, homepage.quickLinks, 'homepage.quickLinks.')
  const side = isVisitor ? '160px' : '120px'
  const tiles = Object.entries(QUICK_LINKS).map(([name, { icon, route }]) => {
    const isOff = isVisitor && (name === 'activity' || name === 'assessment')
    const press = name === 'poll' ? ' data-press=".ov-quicklink--poll"' : ''
    const text = tools[name as keyof typeof tools]
    const address = isOff ? 'href="#!/" disabled aria-disabled="true" tabindex="-1"' : `href="#!${route}"`
    return `<li class="ov-quicklink-list-item"><a class="ov-quicklink ov-quicklink--${name}${isVisitor ? '' : ' mod-small'}" ${address} title="${text}" style="width: ${side}; height: ${side}"${press}><span class="ov-quicklink__content"><span class="ov-quicklink__icon ${icon}" aria-hidden="true"></span> <span class="ov-quicklink__text">${text}</span></span></a></li>`
  })
  return tiles.join('')
}

/** Runs in the page: only that knows what stands after the "#", and where it is shown. */
function leaveElsewhere(drawn: Element): void {
  const isHome = /^(#!?\/?)?$/.test(location.hash) && /^(\?lang=[^&]*)?$/.test(location.search)
  const isHosted = 'desktop' in window || 'orVantaAppQuery' in window
  for (const page of drawn.querySelectorAll('[data-media]')) {
    if (!matchMedia(page.getAttribute('data-media')!).matches) page.remove()
  }
  if (isHome && !isHosted && drawn.firstElementChild) drawn.removeAttribute('hidden')
  else drawn.remove()
}
