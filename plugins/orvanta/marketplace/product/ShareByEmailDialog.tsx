/*
 * Wraps the drive's email form in a dialog for one product.
 */
import { useState } from 'react'
import { ShareByEmailForm } from '#drive/details/ShareByEmailForm.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { PanelDialog } from '#ui-kit/legacy/windows/PanelDialog.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'

export default function ShareByEmailDialog({ product, onClose }: { product: ProductDetails; onClose: () => void }) {
  const { id, name, productId } = product
  // The initializer runs once per mounting, so the form and what was typed survive redraws; a
  // different product needs a new mounting.
  const [form] = useState(() => new ShareByEmailForm({ item: { id, name }, productId }))
  return (
    <PanelDialog wrapperCls="ov-share-dialog" title={lang.storefront.social.email} panel={form} onClose={onClose} />
  )
}
