/*
 * Rewrites the background and the image components of a card in place and returns the same card.
 */
import { AppConfig } from '#foundation/users/AppConfig.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'

/** Lets a card's pictures come from the marketplace, wherever the card was made. Changes the card itself. */
export function fixCardUrls<Fixed extends NewCard>(card: Fixed): Fixed {
  const base = AppConfig.getMarketplaceUrl()
  const { styles, components = [] } = card
  if (styles?.backgroundImage) {
    // A full address loses all before "/fundara", and one without that part stays. The replacement
    // is a function so that a "$" in the base is taken literally.
    styles.backgroundImage = /^url\(["']?http/.test(styles.backgroundImage)
      ? styles.backgroundImage.replace(/http.*?(?=\/fundara)/, () => base)
      : styles.backgroundImage.replace('/fundara', () => `${base}/fundara`)
  }
  for (const { type, blob } of components) {
    if (type.toLowerCase() !== 'image' || !blob) continue
    for (const name of ['imageUrl', 'thumbnail', 'url'] as const) {
      const address = blob[name]
      if (address && !/^(data:|http)/.test(address)) blob[name] = base + address
    }
  }
  return card
}
