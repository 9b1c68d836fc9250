/*
 * Lets a user rate a product with one to five stars and an optional text, and sends both to the
 * storefront. The fields start from an unfinished draft, else from the earlier review, else empty,
 * and changes go back into the draft after each render. Sending needs at least one star. On
 * success the parent gets the saved values and is expected to take the form away; on failure the
 * form becomes usable again with its contents intact.
 */
import { type FormEvent, useEffect, useId, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showNotice } from '#foundation/notices/showNotice.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { LONGEST_REVIEW } from '#tenant-server/contract/marketplace.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { HelpBlock } from '#ui-kit/elements/form/messages.tsx'
import { useDraft } from '#ui-kit/modals/useDraft.ts'
import { useUnsaved } from '#ui-kit/modals/useUnsaved.ts'
import type { ProductDetails } from '../../storefront/ProductDetails.ts'
import { StorefrontService } from '../../storefront/StorefrontService.ts'

export type OwnReview = NonNullable<ProductDetails['currentUserReview']>

interface ProductReviewEditorProps {
  itemData: ProductDetails
  onChange: (saved: OwnReview) => unknown
  onCancel: () => unknown
}

/** Stars and a text. It begins with the user's earlier review, which saving replaces. */
export function ProductReviewEditor({ itemData, onChange, onCancel }: ProductReviewEditorProps) {
  const { objectType, objectId, currentUserReview: earlier } = itemData
  // The key holds the product's id, so drafts for different products don't mix.
  const [begun, keep] = useDraft<{ rating: number; review: string }>(`review of ${objectId}`)
  // Zero means that no star is chosen yet.
  const [rating, setRating] = useState(begun?.rating ?? earlier?.rating ?? 0)
  // A draft with an empty text still wins over the earlier review, because ?? passes over only
  // null and undefined. A text the user has cleared thus stays cleared.
  const [review, setReview] = useState(begun?.review ?? earlier?.review ?? '')
  // Undefined at rest, "asked" after an attempt without stars, "busy" while the request runs.
  const [state, setState] = useState<'asked' | 'busy'>()
  // Compared with the earlier review and not with the draft: going from 4 stars to 5 and back to 4
  // counts as unchanged.
  const isChanged = rating !== (earlier?.rating ?? 0) || review !== (earlier?.review ?? '')
  useUnsaved(isChanged)
  // It has no dependency list and so runs after each render. Undefined is handed over once nothing
  // differs any more.
  useEffect(() => keep(isChanged ? { rating, review } : undefined))
  // The radio buttons need a common name to exclude one another, and a generated one keeps them
  // apart from another editor on the page.
  const [name, stars] = [useId(), useRef<HTMLFieldSetElement>(null)]
  // Puts the focus on the chosen star, or on the first if none is chosen. The ref object stays the
  // same, so this isn't repeated while the user types.
  useEffect(() => {
    const buttons = [...(stars.current?.querySelectorAll('input') ?? [])]
    ;(buttons.find(({ checked }) => checked) ?? buttons[0])?.focus()
  }, [stars])
  const texts = lang.storefront.review
  const handleSubmit = async (event: FormEvent) => {
    event.preventDefault()
    if (state === 'busy') return
    // The message also depends on the missing rating, so it goes as soon as a star is chosen
    // although the state stays "asked".
    if (!rating) return setState('asked')
    setState('busy')
    try {
      // A text of spaces alone is sent as null, while the parent below gets an empty string for
      // it.
      await StorefrontService.updateAddReview(objectType, objectId, rating, review.trim() || null)
      showNotice({ type: 'success', text: texts.saved })
      onChange({ rating, review: review.trim() })
    } catch (error) {
      showRefusal(error, texts.saveError)
      // Only a failure ends the busy state. After a success the form stays inert until the parent
      // removes it, so the same review can't be sent twice.
      setState(undefined)
    }
  }
  return (
    // What is typed while the review is sent would go with the form.
    <form className="ov-review-editor" inert={state === 'busy'} onSubmit={handleSubmit}>
      <fieldset ref={stars}>
        <legend>{texts.ratingLbl}</legend>
        {[1, 2, 3, 4, 5].map((count) => (
          <label key={count} className={count <= rating ? 'p-icon-star-filled' : 'p-icon-star'}>
            <input
              type="radio"
              className="ov-covering-input"
              name={name}
              aria-label={stringFormat(lang.storefront.rating.stars, count)}
              checked={count === rating}
              onChange={() => setRating(count)}
            />
          </label>
        ))}
        <div role="alert">
          {state === 'asked' && !rating && <HelpBlock type="error" description={texts.ratingRequired} />}
        </div>
      </fieldset>
      <TextField isMultiline maxLength={LONGEST_REVIEW} label={texts.textLbl} value={review} onChange={setReview} />
      <div className="ov-review-editor__end">
        <small className="ov-num">{stringFormat(texts.characters, review.length, LONGEST_REVIEW)}</small>
        <Button text={lang.elementModal.cancelLabel} action={() => onCancel()} />
        <Button type="submit" icon="p-icon-check" text={texts.save} isLoading={state === 'busy'} />
      </div>
    </form>
  )
}
