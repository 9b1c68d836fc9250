import { useEffect, useState } from 'react'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { REFERRER_COOKIE } from '#foundation/routing/Referrer.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { writeCookie } from '#foundation/utils/cookies.ts'
import { productRoute } from './addresses.ts'
import type { Checkout } from './CheckoutResult.tsx'
import { ProductPageController } from './ProductPageController.tsx'
import { ProductStore } from './ProductStore.ts'

/** A product's page, to which the payment service also returns. */
export default function ProductPage({ params }: RouteProps) {
  const { itemId = '', orderId, checkoutSuccess } = Object.fromEntries(params.map((segment) => segment.split('=')))
  const checkout = orderId && checkoutSuccess ? { orderId, checkoutSuccess: checkoutSuccess === 'true' } : undefined
  const role = UserStore.isAuthenticated() ? (UserStore.isStudent() ? 'STUDENT' : 'STAFF') : 'VISITOR'
  if (checkout && role === 'VISITOR') return <SignInFirst />
  return <Visit key={`${itemId} ${role}`} productId={itemId} role={role} returned={checkout} />
}

interface VisitProps {
  productId: string
  role: ProductStore['viewer']['role']
  returned?: Checkout
}

function Visit({ productId, role, returned }: VisitProps) {
  const [store] = useState(
    () => new ProductStore(productId, { role, isKestrionBrowser: orVantaAppQuery.isPptPlugin() }),
  )
  // The checkout leaves the address at once, so that a reload doesn't go through it again.
  const [checkout, setCheckout] = useState(returned)
  if (returned && returned.orderId !== checkout?.orderId) setCheckout(returned)
  useEffect(() => {
    if (returned) AppRouter.replace(productRoute(productId), false)
  }, [returned, productId])
  return <ProductPageController store={store} checkout={checkout} />
}

/** In the place of this page, which would else send the user on again when they go back. */
function SignInFirst() {
  useEffect(() => {
    writeCookie(REFERRER_COOKIE, location.hash)
    AppRouter.replace('/login')
  }, [])
  return null
}
