/*
 * Lists the members of a pack and opens the one clicked in a dialog. The list supplies only the
 * member's id and name to the dialog, which loads the details itself by that id and shows a
 * skeleton or a retry until they are there. The pack's `store` is passed all the way down, so the
 * button in the dialog acts on the pack and not on the member.
 */
import { useState } from 'react'
import { useLoaded } from '#foundation/components/useLoaded.ts'
import { builtInName } from '#foundation/locale/builtInName.ts'
import { lang } from '#foundation/locale/lang.ts'
import { FactList } from '#ui-kit/elements/FactList.tsx'
import { ListFailure } from '#ui-kit/elements/states/ListStates.tsx'
import { ModalWindow, ModalWindowBody, ModalWindowFooter } from '#ui-kit/modals/ModalWindow.tsx'
import type { ProductDetails } from '../storefront/ProductDetails.ts'
import { StorefrontItemList } from '../storefront/StorefrontItemList.tsx'
import { StorefrontService } from '../storefront/StorefrontService.ts'
import type { StoreItem } from '../storefront/StoreItemSchema.ts'
import { ProductActions } from './ProductActions.tsx'
import { ProductPreview } from './ProductPreview.tsx'
import type { ProductStore } from './ProductStore.ts'

/** What a pack holds. Each member opens in a dialog. */
export function PackMembers({ store, pack }: { store: ProductStore; pack: ProductDetails }) {
  // Undefined means that no dialog is open; closing it sets this back and unmounts the dialog with
  // what it had loaded.
  const [member, setMember] = useState<StoreItem>()
  return (
    <section>
      <StorefrontItemList
        dataService={(page, size) => StorefrontService.getChildrenOfBundle(page, size, pack.objectId ?? '')}
        heading={() => lang.productPage.membersTitle}
        showWithoutScrolling
        hidePricingAndReviews
        onItemClick={(_, item) => setMember(item)}
      />
      {member && <ChildResourceModal store={store} item={member} onClose={() => setMember(undefined)} />}
    </section>
  )
}

/**
 * `store` belongs to the pack, while `item` is the member as it stood in the list.
 */
interface ChildResourceModalProps {
  store: ProductStore
  item: StoreItem
  onClose: () => unknown
}

/** A look into one member. It is to be had only with its pack, whose main action stands below. */
export function ChildResourceModal({ store, item: { id = '', name }, onClose }: ChildResourceModalProps) {
  // Until the details arrive `member` is empty, so the title uses the name from the list. A
  // failure shows the retry in place of the skeleton.
  const { value: member, hasFailed, reload } = useLoaded(id, () => StorefrontService.getChildItemDetails(id))
  const { metadata, badRequest } = lang.productPage
  // The last action is the main one, so a list of 'present' and 'download' leaves 'download'.
  // `slice` gives an empty list for an empty one, and then the footer is left out.
  const actions = store.offer.actions.slice(-1)
  return (
    <ModalWindow title={name} wrapperCls="modal-window-popout" onClose={onClose}>
      <ModalWindowBody wrapperCls="ov-product-dialog">
        {hasFailed && <ListFailure title={badRequest} onRetry={reload} />}
        {!member && !hasFailed && <div className="product-page__skeleton ov-skeleton" />}
        {member && (
          <>
            <ProductPreview product={member} />
            <FactList
              className="product-specs"
              facts={[
                [metadata.gradeLevels, member.gradeLevels?.map((level) => builtInName(level.name)).join(', ')],
                [metadata.language, builtInName(member.language?.name)],
                [metadata.subject, builtInName(member.subject?.name)],
              ]}
            />
          </>
        )}
      </ModalWindowBody>
      {actions.length > 0 && (
        <ModalWindowFooter>
          <ProductActions store={store} actions={actions} />
        </ModalWindowFooter>
      )}
    </ModalWindow>
  )
}
