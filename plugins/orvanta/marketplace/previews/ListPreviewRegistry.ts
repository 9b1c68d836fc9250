/*
 * Maps an item's object type to the component that draws it, once for lists and once for product
 * pages. Both ways turn the type into a look such as 'lesson' or 'pdf' through the storefront's
 * constants, then look that up in a table. List thumbnails are imported directly, while product
 * previews are wrapped so that their code loads when one is first drawn. An unknown type still
 * gets a component, as each way ends in a fallback.
 */
import './previews.css'
import { type ComponentType, createElement } from 'react'
import { getComponentType } from '#drive/services/componentTypes.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { STOREFRONT_CONSTANTS } from '../storefront/STOREFRONT_CONSTANTS.ts'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'
import { ActivityListPreview } from './ActivityListPreview.tsx'
import { FlipchartListPreview } from './FlipchartListPreview.tsx'
import { LessonListPreview } from './LessonListPreview.tsx'
import type { ListPreviewProps } from './ListPreviewProps.ts'
import {
  ActivityImageListPreview,
  AssessmentListPreview,
  LearningPackListPreview,
  ResourcePackListPreview,
  SmartNotebookListPreview,
  WebPageImageListPreview,
} from './pictures.tsx'
import { DocumentListPreview, ImageListPreview, VideoListPreview } from './resources.tsx'
import { WebPageListPreview } from './WebPageListPreview.tsx'

type ListPreview = ComponentType<ListPreviewProps>
/**
 * Previews take differing item shapes, so the common type asks for no more than an object.
 */
type ProductPreview = ComponentType<{ itemData: object }>

/**
 * Keyed by look, not by object type. 'audio' and 'zip' have no entry, so lists show them with
 * WebPageImageListPreview.
 */
const LIST_PREVIEWS: Record<string, ListPreview> = {
  lesson: LessonListPreview,
  assessment: AssessmentListPreview,
  activity: ActivityListPreview,
  learningpack: LearningPackListPreview,
  'resource-pack': ResourcePackListPreview,
  'smart-notebook': SmartNotebookListPreview,
  flipchart: FlipchartListPreview,
  document: DocumentListPreview,
  powerpoint: DocumentListPreview,
  pdf: DocumentListPreview,
  image: ImageListPreview,
  'video-file': VideoListPreview,
  'web-page': WebPageListPreview,
  'three-d-model': ActivityImageListPreview,
  simulation: ActivityImageListPreview,
  'graph-calculator': ActivityImageListPreview,
  'augmented-reality': ActivityImageListPreview,
}

/**
 * Only a type, erased on compiling, so it doesn't pull the previews into the code that loads at
 * the start.
 */
type ProductPreviews = typeof import('./productPreviews.tsx')

/** Lists stand on the home page, which needs none of these. */
const productPreview = (name: keyof ProductPreviews) =>
  onDemand(async () => (await import('./productPreviews.tsx'))[name])

/**
 * Each call makes a new component type. Call it at module level: during drawing it would make
 * React discard the mounted preview every time.
 */
function onDemand(load: () => Promise<unknown>): ProductPreview {
  return (props) => createElement(Bundle, { load, props })
}

/**
 * Shared by several looks, so that these are one component type to React.
 */
const DOCUMENT = productPreview('MarketplaceDocumentPreview')
const SIMULATION = productPreview('DriveSimulationPreview')
const FALLBACK = productPreview('MarketplaceFallbackPreview')
const SUBSCRIBED_PAGE = productPreview('DriveWebPagePreview')
/**
 * Used for the short and the full lesson preview, which differ only in the props they pass.
 */
const loadLesson = async () => (await import('./productPreviews.tsx')).MarketplaceItemPreview
/**
 * The given props are spread last, so a caller can still override the two switches.
 */
const FULL_LESSON: ProductPreview = (props) =>
  createElement(Bundle, { load: loadLesson, props: { showFullPreview: true, showPagination: true, ...props } })

/**
 * The page's counterpart of LIST_PREVIEWS. The assessment preview has a module of its own and so
 * loads apart from the others.
 */
const PRODUCT_PREVIEWS: Record<string, ProductPreview> = {
  lesson: onDemand(loadLesson),
  assessment: onDemand(async () => (await import('./MarketplaceAssessmentPreview.tsx')).MarketplaceAssessmentPreview),
  activity: productPreview('MarketplaceActivityPreview'),
  learningpack: productPreview('MarketplaceLearningPackPreview'),
  'resource-pack': productPreview('MarketplaceResourcePackPreview'),
  'smart-notebook': productPreview('MarketplaceNotebookPreview'),
  flipchart: DOCUMENT,
  document: DOCUMENT,
  powerpoint: DOCUMENT,
  pdf: DOCUMENT,
  image: productPreview('MarketplaceImagePreview'),
  audio: productPreview('MarketplaceAudioPreview'),
  'video-file': productPreview('MarketplaceVideoPreview'),
  'web-page': productPreview('MarketplaceWebLinkPreview'),
  zip: productPreview('MarketplaceZipPreview'),
  'three-d-model': SIMULATION,
  simulation: SIMULATION,
  'augmented-reality': SIMULATION,
  'graph-calculator': productPreview('DriveGraphCalculatorPreview'),
}

/** The looks of the drive's kinds, for the object types that the storefront has no word for. */
const LOOKS: Record<string, string> = {
  IMAGE: 'image',
  AUDIO: 'audio',
  VIDEO: 'video-file',
  WEBPAGE: 'web-page',
  DOCUMENT: 'document',
  EXCEL: 'document',
  LEARNING_ACTIVITY: 'activity',
  LEARNING_PACK: 'learningpack',
  SCRIBORA: 'resource-pack',
}

/** Which component draws a marketplace item. */
export const ListPreviewRegistry = {
  /** The preview for a product's page. A full one has page buttons for a lesson's cards. */
  retrievePreviewClass(
    item: { objectType?: string; subscriptionURL?: string; isCoverOnly?: boolean },
    isFull = false,
  ): ProductPreview {
    const { objectType = '', subscriptionURL, isCoverOnly } = item
    // Comes first, so an item with only a cover gets the fallback whatever its type.
    if (isCoverOnly) return FALLBACK
    const kinds: Record<string, string> = STOREFRONT_CONSTANTS.OBJECT_TYPES
    // The storefront's word wins, and its keys are in lower case. Failing that, the drive's kind
    // decides: a type of the kind EXCEL gets the look 'document' and so DOCUMENT. A type that
    // neither knows has no entry in the table and ends at FALLBACK.
    const look = kinds[objectType.toLowerCase()] ?? LOOKS[getComponentType(objectType)] ?? ''
    // Must stand before the table, whose 'lesson' entry is the preview without page buttons.
    if (look === 'lesson' && isFull) return FULL_LESSON
    // A subscription address matters for web pages alone; other looks ignore it.
    return look === 'web-page' && subscriptionURL ? SUBSCRIBED_PAGE : (PRODUCT_PREVIEWS[look] ?? FALLBACK)
  },

  /** The thumbnail for lists. Kinds without one of their own show the picture that the author chose. */
  listPreview({ objectType = '', isCoverOnly }: StoreItem): ListPreview {
    if (isCoverOnly) return WebPageImageListPreview
    const kinds: Record<string, string> = STOREFRONT_CONSTANTS.OBJECT_TYPES
    // LOOKS isn't asked here: a type without a storefront word goes straight to the author's
    // picture.
    return LIST_PREVIEWS[kinds[objectType.toLowerCase()] ?? ''] ?? WebPageImageListPreview
  },
}
