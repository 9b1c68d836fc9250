/*
 * Draws the home page's callouts in two lists: the programs in a three-column one, the class feed
 * and the drive in a two-column one. Each card's words are spread from the locale texts, while its
 * route and picture are set here. The parents' card is the exception: in place of one route it
 * carries a row of store buttons, and it appears only if the caller enables it and at least one
 * store address is configured.
 */
import { lang } from '#foundation/locale/lang.ts'
import { PARENT_APP_STORES } from '#foundation/rest/deployment.ts'
import { CalloutItem } from './CalloutItem.tsx'
import addIn from './pictures/add-in.svg?no-inline'
import classFeed from './pictures/class-feed.svg?no-inline'
import desktopApp from './pictures/desktop-app.svg?no-inline'
import parentApp from './pictures/parent-app.svg?no-inline'
import resources from './pictures/resources.svg?no-inline'

/** Without a store that offers it, an advertisement of the parents' app would lead nowhere. */
const HAS_PARENT_APP = Boolean(PARENT_APP_STORES.apple || PARENT_APP_STORES.google)

/** Our programs, and the ways to the class feed and the drive. */
export function HomepageCallouts({ isParentEnabled = false }: { isParentEnabled?: boolean }) {
  // Read while drawing, not when the module loads, so the words are those that `lang` holds at
  // that moment.
  const texts = lang.homepage.callouts
  return (
    <section className="ov-homepage-callouts">
      <h2>{texts.title}</h2>
      <ul className="mod-three-col">
        <CalloutItem
          wrapperCls="ov-desktop-callout"
          isMarketing
          {...texts.desktop}
          link="/ov-desktop"
          linkElement={texts.desktop.linkText}
          imgPath={desktopApp}
        />
        {isParentEnabled && HAS_PARENT_APP && (
          <CalloutItem
            wrapperCls="ov-skellan-callout"
            isMarketing
            {...texts.skellan}
            linkElement={<StoreBadges />}
            imgPath={parentApp}
          />
        )}
        <CalloutItem
          wrapperCls="ov-pp-plugin-callout"
          isMarketing
          {...texts.powerpoint}
          link="/ov-powerpoint"
          linkElement={texts.powerpoint.linkText}
          imgPath={addIn}
        />
      </ul>
      <ul className="mod-two-col">
        <CalloutItem {...texts.activity} link="/class" linkElement={texts.activity.linkText} imgPath={classFeed} />
        <CalloutItem {...texts.resources} link="/drive" linkElement={texts.resources.linkText} imgPath={resources} />
      </ul>
    </section>
  )
}

/**
 * Stands in the parents' card where the other cards have the words of their link.
 */
function StoreBadges() {
  const { appleStoreLbl, googleStoreLbl } = lang.homepage.callouts
  // Pairs of address and label. With only Google's address set, the filter below leaves one
  // button. The labels also serve as keys, so they have to differ.
  const stores = [
    [PARENT_APP_STORES.apple, appleStoreLbl],
    [PARENT_APP_STORES.google, googleStoreLbl],
  ]
  return (
    <div className="ov-callout-item__link ov-buttons">
      {stores
        .filter(([address]) => address)
        .map(([address, name]) => (
          <a key={name} className="button button-secondary" href={address} target="_blank" rel="noopener noreferrer">
            {name}
          </a>
        ))}
    </div>
  )
}
