/*
 * Draws an advertisement from optional parts: picture, colour, title, free content and a row of
 * buttons. The buttons do nothing themselves; a press hands the button's name and data to the one
 * callback that they share, and the caller acts on it.
 */
import './promo-ad.css'
import clsx from 'clsx'
import type { ButtonHTMLAttributes, ReactNode } from 'react'
import type { BaseProps } from '#foundation/components/BaseComponent.tsx'
import { cssUrl } from '#foundation/utils/cssUrl.ts'

export interface CallToAction {
  /** Given back on a press, with `data`. */
  name: string
  text: string
  className?: string
  data?: unknown
  /**
   * Further attributes such as `aria-label`. They are spread before the component's own
   * `className` and `onClick`, which therefore win, but after `type`, which they can replace.
   */
  props?: ButtonHTMLAttributes<HTMLButtonElement>
}

export interface PromoAdProps extends BaseProps {
  title?: string
  /** The address of a picture behind everything. */
  adBGImage?: string
  /** A colour laid over that picture. */
  overlaySetting?: string
  wrapperCls?: string
  /**
   * The names serve as keys, so they must differ within one advertisement. An empty list draws no
   * row at all.
   */
  ctaItems?: readonly CallToAction[]
  /**
   * Gets `undefined` as `data` from a button that has none.
   */
  onCTAClick?: (name: string, data: unknown) => unknown
  children?: ReactNode
}

/** Advertises something, with buttons that lead there. */
export function PromoAd({
  title,
  adBGImage,
  overlaySetting,
  wrapperCls,
  ctaItems = [],
  onCTAClick,
  children,
}: PromoAdProps) {
  return (
    <section
      className={clsx('ov-ad', wrapperCls)}
      style={adBGImage ? { backgroundImage: cssUrl(adBGImage) } : undefined}
    >
      <div className="ov-ad-inner" style={overlaySetting ? { backgroundColor: overlaySetting } : undefined}>
        {title && <h2 className="ov-ad-title">{title}</h2>}
        {children}
        {ctaItems.length > 0 && (
          <div className="ov-ad-actions ov-buttons">
            {ctaItems.map(({ name, text, className, data, props }) => (
              <button
                key={name}
                type="button"
                {...props}
                className={clsx('ov-ad-cta', className)}
                onClick={() => onCTAClick?.(name, data)}
              >
                {text}
              </button>
            ))}
          </div>
        )}
      </div>
    </section>
  )
}
