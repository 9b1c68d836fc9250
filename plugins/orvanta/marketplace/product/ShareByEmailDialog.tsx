import { useState } from 'react'
import { ShareByEmailForm } from '#drive/details/ShareByEmailForm.tsx'
import { lang } from '#foundation/locale/lang.ts'
import { PromptableWrapper } from '#ui-kit/legacy/windows/PromptableWrapper.tsx'
import { OVAriaModal } from '#ui-kit/modals/OVAriaModal.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'

export default function ShareByEmailDialog({ product, onClose }: { product: ProductDetails; onClose: () => unknown }) {
  const { id, name, productId } = product
  const [form] = useState(() => new ShareByEmailForm({ item: { id, name }, productId }))
  return (
    <OVAriaModal
      active
      wrapperCls="ov-share-dialog"
      titleText={lang.storefront.social.email}
      underlayClickExits={false}
      onExit={() => form.cancelItemClick()}
    >
      <PromptableWrapper panel={form} onClose={onClose} />
    </OVAriaModal>
  )
}
