import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { stringFormat } from '#foundation/locale/StringFormatter.ts'
import { showRefusal } from '#foundation/notices/showRefusal.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { DateFormatter } from '#foundation/utils/DateFormatter.ts'
import { ModerationService } from '#marketplace/product/ModerationService.ts'
import type { FlaggedProduct } from '#tenant-server/contract/marketplace.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { confirmRemoval } from '#ui-kit/modals/confirmRemoval.ts'

/** Its `id` is its place on the page. */
export type ListedProduct = Omit<FlaggedProduct, 'id'> & { id: number; applySearch: () => unknown }

export function FlaggedProductRow({ item }: { item: ListedProduct }) {
  const { productId, name, authorName, reasons, count, outcome, reviewedBy, reviewedOn, applySearch } = item
  const texts = lang.adminConfig.review
  const [isBusy, setBusy] = useState(false)
  const review = async (send: (productId: string) => Promise<unknown>) => {
    setBusy(true)
    try {
      await send(productId)
      applySearch()
    } catch (failure) {
      showRefusal(failure, texts.failed)
    } finally {
      setBusy(false)
    }
  }
  const handleRevoke = async () => {
    const isMeant = await confirmRemoval(stringFormat(texts.revokeTitle, name), texts.revokeMessage, texts.revoke)
    if (isMeant) await review(ModerationService.revokeProduct)
  }
  return (
    <li className="ov-flagged-product">
      <div className="ov-setup-row">
        <a className="item-info-title" href={`#!/${ROUTES.PRODUCT}/itemId=${productId}`} dir="auto">
          {name}
        </a>
        <ul className="ov-setup-row__meta">
          {authorName && <li>{stringFormat(texts.author, authorName)}</li>}
          <li>{stringFormat(texts.count, count)}</li>
          {outcome && (
            <li>{stringFormat(texts.reviewedBy, reviewedBy, DateFormatter.format(reviewedOn, 'MONTH_DATE_YEAR'))}</li>
          )}
        </ul>
        {[...new Set(reasons)].map((reason) => (
          <q key={reason} dir="auto">
            {reason}
          </q>
        ))}
      </div>
      {outcome === 'REVOKED' && <span className="ov-tag danger">{texts.revoked}</span>}
      {outcome === 'DISMISSED' && <span className="ov-tag success">{texts.dismissed}</span>}
      {!outcome && (
        <div className="ov-buttons">
          <Button text={texts.dismiss} disabled={isBusy} action={() => review(ModerationService.dismissFlags)} />
          <Button wrapperCls="caution" text={texts.revoke} disabled={isBusy} action={handleRevoke} />
        </div>
      )}
    </li>
  )
}
