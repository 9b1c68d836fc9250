import { FEATURES } from '#foundation/constants/FEATURES.ts'
import { QUICK_LINKS } from '#marketplace/home/quick-links/QUICK_LINKS.ts'
import core from '#strings/en-US/core.json'
import homepage from '#strings/en-US/homepage.json'
import tws from '#strings/en-US/tws.json'
import { drawnPage, drawnWords } from './drawnPage.ts'

/** What the application's document tells of its user and of the school. */
export interface HomeFacts {
  userType?: string
  permissions?: readonly string[]
  features?: readonly { id: string }[]
}

/**
 * The header and the tools of the home page as the application will first show them to a teacher at a wide screen: its
 * heading stands before any code is there. Whoever sees other tools or pages there gets none of it.
 */
export async function drawHome(language: string | undefined, facts: HomeFacts): Promise<string> {
  const { userType, permissions = [], features = [] } = facts
  const isUsual =
    userType === 'STAFF' &&
    ['CLASS_MANAGE', 'LESSON_ACCESS', 'ASSESSMENT_ACCESS'].every((code) => permissions.includes(code)) &&
    [FEATURES.CLOUD, FEATURES.MARKETPLACE.STOREFRONT].every((id) => features.some((feature) => feature.id === id))
  if (!isUsual) return ''

  const { home, classes, drive, storefront } = tws.header
  const pages = await drawnWords(language, { home, classes, drive, storefront }, 'tws.header.')
  const tools = await drawnWords(language, homepage.quickLinks, 'homepage.quickLinks.')
  const { title } = await drawnWords(language, homepage.banner, 'homepage.banner.')
  const { menu } = await drawnWords(language, { menu: core.header.menu }, 'core.header.')
  const tiles = Object.entries(QUICK_LINKS).map(([name, { icon, route }]) => {
    const press = name === 'poll' ? ' data-press=".ov-quicklink--poll"' : ''
    const text = tools[name as keyof typeof tools]
    return `<li class="ov-quicklink-list-item"><a class="ov-quicklink ov-quicklink--${name}" href="#!${route}" title="${text}" style="width: 160px; height: 160px"${press}><span class="ov-quicklink__content"><span class="ov-quicklink__icon ${icon}" aria-hidden="true"></span> <span class="ov-quicklink__text">${text}</span></span></a></li>`
  })
  const html = `<div class="landing-page"><header class="ov-masthead mod-signed-in">
<a class="ov-logo" href="#!/"><span class="p-icon-logo-orvanta" aria-hidden="true"></span>Orvanta</a>
<nav aria-label="${menu}"><a href="#!/" aria-current="page">${pages.home}</a><a href="#!/class">${pages.classes}</a><a href="#!/drive">${pages.drive}</a><a href="#!/marketplace">${pages.storefront}</a></nav>
<div class="ov-masthead-items"></div></header>
<main class="landing-body module-wrapper"><div class="ov-homepage"><nav class="ov-homepage-banner" aria-labelledby="drawn-title"><h1 id="drawn-title">${title}</h1><ul class="ov-quicklink-navigation">${tiles.join('')}</ul></nav></div></main></div>`
  return `${drawnPage(language, html, true)}<script>(${leaveElsewhere})(document.querySelector('.ov-drawn'))</script>`
}

/** Runs in the page: only that knows what stands after the "#", and where it is shown. */
function leaveElsewhere(drawn: Element): void {
  const isHome = /^(#!?\/?)?$/.test(location.hash) && /^(\?lang=[^&]*)?$/.test(location.search)
  const isHosted = 'desktop' in window || 'orVantaAppQuery' in window
  // The tiles are smaller on others, or not there.
  const isWide = matchMedia(
    '(min-width: 1150px) and (min-device-aspect-ratio: 1/1) and (min-device-height: 450px)',
  ).matches
  if (isHome && isWide && !isHosted) drawn.removeAttribute('hidden')
  else drawn.remove()
}
