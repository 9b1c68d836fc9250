export interface BadgeImage {
  id: string
  url: string
}

const IDS =
  'star trophy award medal crown gem heart thumbs-up smile handshake lightbulb brain rocket target ' +
  'flame zap sparkles book-open pencil calculator flask-conical microscope atom earth palette music drama mic ' +
  'dumbbell bike leaf sun puzzle users message-circle clock check megaphone triangle-alert frown'

/** The stock pictures: black line drawings, which a badge colours. Stored badges name them by their ids. */
export const BADGE_IMAGES: ReadonlyMap<string, BadgeImage> = new Map(
  IDS.split(' ').map((id) => [id, { id, url: `images/badges/${id}.svg` }]),
)

const ICONS = [...BADGE_IMAGES.values()]

export const BadgeImageCatalog = {
  getBadgeIcons: (): readonly BadgeImage[] => ICONS,
  getBadgeImageURL: (id = ''): BadgeImage | undefined => BADGE_IMAGES.get(id),
}
