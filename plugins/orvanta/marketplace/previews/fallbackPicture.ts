/** The address of a picture that ships with the application, for items without one of their own. */
export function fallbackPicture(name: 'ResourcePack.png' | 'SmartNotebook.png'): string {
  return `${location.pathname.replace(/\/$/, '')}/images/marketplace/${name}`
}
