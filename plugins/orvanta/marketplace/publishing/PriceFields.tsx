/*
 * Draws the choice of price type and the fields that go with the chosen one: protection for a free
 * product, price, currency and vendor account for a paid one. It holds no state of its own. Values
 * come in through the pricing, and each change goes out through a callback for the owner to store
 * and check.
 */
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { Tick } from '#ui-kit/elements/choices/Tick.tsx'
import { TextField } from '#ui-kit/elements/form/Field.tsx'
import { HelpBlock } from '#ui-kit/elements/form/messages.tsx'
import { CURRENCY, type PriceType } from './listingRules.ts'

/**
 * The three values are kept side by side whatever the type. Switching from paid to free and back
 * therefore loses neither the typed price nor the tick.
 */
export interface Pricing {
  priceType: PriceType
  /** As it is typed. */
  price: string
  /**
   * Offered only while the type is free and the item can be protected.
   */
  isFreeProtected: boolean
}

interface PriceFieldsProps {
  pricing: Pricing
  /**
   * When empty, the choice of type disappears, but the fields of the current type are still shown.
   */
  offered: readonly PriceType[]
  isProtectable: boolean
  errors: { price?: string; vendorSetup?: string }
  /**
   * Apart from onChange because choosing a type may need more than storing it, such as a check of
   * the vendor account for a paid product.
   */
  onTypeChosen: (type: PriceType) => void
  /**
   * Carries only the changed field, which the owner must merge into the rest.
   */
  onChange: (changes: Partial<Pricing>) => void
  /**
   * Leaving the field is the moment to tidy the price; doing so at each key would disturb the
   * typing.
   */
  onPriceBlur: () => void
  onVendorClick: () => void
}

/** How a product is offered, and for how much. */
export function PriceFields({ pricing, offered, isProtectable, errors, onChange, ...props }: PriceFieldsProps) {
  const texts = lang.drive.details.publish
  const { defaultPrice, listPriceSubscriptionLabel } = lang.storefront.productGridItem
  // Each price type needs an entry here, or its tick would have no label.
  const labels = { FREE: defaultPrice, PAID: texts.paidLbl, SUBSCRIPTION: listPriceSubscriptionLabel }
  return (
    <>
      {offered.length > 0 && (
        <fieldset className="ov-publish-form__types">
          <legend>{texts.priceTypeLbl}</legend>
          {offered.map((type) => (
            <Tick
              key={type}
              group="priceType"
              checked={pricing.priceType === type}
              onChange={() => props.onTypeChosen(type)}
            >
              {labels[type]}
            </Tick>
          ))}
        </fieldset>
      )}
      {pricing.priceType === 'FREE' && isProtectable && (
        <Tick checked={pricing.isFreeProtected} onChange={(isFreeProtected) => onChange({ isFreeProtected })}>
          {texts.protectLbl}
        </Tick>
      )}
      {pricing.priceType === 'PAID' && (
        <>
          <div className="ov-publish-form__price">
            <TextField
              name="price"
              inputMode="decimal"
              maxLength={12}
              label={texts.priceLbl}
              value={pricing.price}
              error={errors.price}
              onChange={(price) => onChange({ price })}
              onBlur={props.onPriceBlur}
            />
            <label className="form-row">
              <span className="field-title">{texts.currencyLbl}</span>
              <input className="form-control" readOnly value={CURRENCY} />
            </label>
          </div>
          <div className="form-row">
            <Button icon="p-icon-person" text={texts.vendorTitle} action={() => props.onVendorClick()} />
            {errors.vendorSetup && <HelpBlock type="error" description={errors.vendorSetup} />}
          </div>
        </>
      )}
    </>
  )
}
