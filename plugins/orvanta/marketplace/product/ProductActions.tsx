/*
 * Turns a list of actions into buttons and sends each click to the store under the action's own
 * name. As an observer it draws again when the store's `busy`, `copy` or price type changes, so
 * the buttons hold no state themselves.
 */
import { observer } from 'mobx-react-lite'
import { lang } from '#foundation/locale/lang.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { PRODUCT_ACTIONS as ACTIONS, type ProductAction } from './PRODUCT_PAGE_CONSTANTS.ts'
import type { ProductStore } from './ProductStore.ts'

/** A button for each action, of which the last is the main one. */
export const ProductActions = observer(function ProductActions(props: {
  store: ProductStore
  /**
   * The order matters: the last entry gets the main look, `buttonType` 1, and the others get 2. A
   * single action is thus the main one.
   */
  actions: readonly ProductAction[]
}) {
  const { store, actions } = props
  const texts = lang.productPage.actions
  const isSubscription = store.data?.priceType === 'SUBSCRIPTION'
  // Built on each render because its texts and icons depend on the store: the plus becomes a check
  // once `copy` is set.
  const looks: Partial<Record<ProductAction, [text: string, icon: string]>> = {
    [ACTIONS.ADD_TO_RESOURCES]: [texts.add, store.copy ? 'check' : 'plus'],
    [ACTIONS.INSERT_TO_PPT]: [texts.insert, 'insert-resource'],
    [ACTIONS.PRESENT]: [texts.present, 'play'],
    [ACTIONS.DOWNLOAD]: [texts.download, 'download'],
    [ACTIONS.SUBSCRIBE]: [texts.subscribe, 'plus'],
    [ACTIONS.LOGIN_TO_ADD]: [isSubscription ? texts.loginToSubscribe : texts.loginToAdd, 'sign-in'],
    [ACTIONS.LOGIN_TO_DOWNLOAD]: [texts.loginToDownload, 'download'],
  }
  return actions.map((action, index) => {
    const [text, icon] = looks[action] ?? []
    return (
      <Button
        key={action}
        buttonType={index === actions.length - 1 ? 1 : 2}
        icon={`p-icon-${icon}`}
        text={text}
        isLoading={store.busy === action}
        action={() => store.onItemActionDidClick(action)}
      />
    )
  })
})
