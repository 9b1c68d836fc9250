import { build, type Carries, type RecordOf } from '#foundation/records/Schema.ts'
import type { NewCard } from '#lesson/model/Lesson.ts'

/** An item of the marketplace's lists. */
export const StoreItemSchema = build({
  id: String,
  productId: String,
  objectId: String,
  /** In upper case. */
  objectType: String,
  name: String,
  price: build({ amount: Number, currencyCode: String, currencySymbol: String }),
  priceType: String,
  reviewsAverage: Number,
  totalReviews: Number,
  hasAssessment: Boolean,
  /** Until it is bought, only its author's cover shows it. */
  isCoverOnly: Boolean,
  /** Its files are on the content-delivery network. */
  cdnPublished: Boolean,
  /** It lives outside the back-end, at `url`. */
  external: Boolean,
  url: String,
  thumbnailPath: String,
  thumbnailResourceId: String,
  coverCard: Object as unknown as Carries<NewCard & { isCDNPublished?: boolean }>,
  learningActivityType: String,
  learningActivityTheme: String,
  learningActivityMetadata: Object as unknown as Carries<string | ActivityMetadata>,
  learningActivityBackgroundResourceId: String,
})

export interface ActivityMetadata {
  themeMode?: string
  customBackground?: string
}

export interface StoreItem extends Partial<RecordOf<typeof StoreItemSchema>> {
  /** The picture that the author chose, for items that were searched for. */
  thumbnailResourceUrl?: string
}
