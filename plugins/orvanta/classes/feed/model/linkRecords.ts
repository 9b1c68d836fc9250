/*
 * Shapes for what is known of a linked web address: the page's own details with its icons, players
 * and thumbnails, and separately a flat oEmbed answer. The small schemas are built first and
 * nested into the larger ones.
 */
import { build } from '#foundation/records/Schema.ts'

const IframelyMetaSchema = build({
  title: String,
  description: String,
  keywords: String,
  canonical: String,
  site: String,
  author_url: String,
  media: String,
  author: String,
  date: Date,
  views: Number,
  dislikes: Number,
  likes: Number,
  duration: Number,
})

const IframelyLinkSchema = build({ href: String, type: String, html: String, rel: [String] })
const IframelyMediaSizeSchema = build({ height: Number, width: Number })
/**
 * The base link's href, type, html and rel stay; only media is added, a height and width for an
 * image, scrolling and an aspect ratio for a player.
 */
const IframelyImageLinkSchema = build(IframelyLinkSchema.extend({ media: IframelyMediaSizeSchema }))
const IframelyPlayerMediaSchema = build({ scrolling: String, aspectRatio: Number })
const IframelyPlayerLinkSchema = build(IframelyLinkSchema.extend({ media: IframelyPlayerMediaSchema }))

/**
 * Each kind is a list, and IframelySchema holds a list of these groups in turn, so a first icon is
 * at links[0].icon[0].
 */
const IframelyLinksSchema = build({
  icon: [IframelyImageLinkSchema],
  player: [IframelyPlayerLinkSchema],
  thumbnail: [IframelyImageLinkSchema],
})

/** What the school has found out about a web address. No `html` of it is ever shown. */
export const IframelySchema = build({
  url: String,
  meta: IframelyMetaSchema,
  links: [IframelyLinksSchema],
  rel: [String],
})

/** @public */
export const OembedSchema = build({
  url: String,
  type: String,
  version: String,
  title: String,
  author: String,
  author_url: String,
  provider_name: String,
  thumbnail_url: String,
  thumbnail_width: String,
  thumbnail_height: String,
  html: String,
})
