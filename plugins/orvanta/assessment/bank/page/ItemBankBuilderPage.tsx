/*
 * Ties one opening of a bank to the address. It makes a page object from the route's parameters
 * and replaces it when the address moves to another bank. While that object is current, an effect
 * follows its saves, guards against leaving, keeps what is being written and opens the bank; its
 * cleanup undoes these.
 */
import { reaction } from 'mobx'
import { useEffect, useState } from 'react'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { guardLeaving } from '#foundation/routing/guardLeaving.ts'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { DnDContext } from '#ui-kit/controls/dnd/DnDContext.tsx'
import { BankPage } from './BankPage.ts'
import { BankScreen } from './BankScreen.tsx'

/** The bank that the address names, or a new one for a folder. */
function ItemBankBuilderPage({ params }: RouteProps) {
  const [page, setPage] = useState(() => new BankPage(params))
  // Setting state during rendering makes React start over at once, so the old bank isn't painted
  // under the new address.
  if (!isAt(page, params)) setPage(new BankPage(params))

  useEffect(() => {
    const { manager } = page
    let leaveEditors: (() => void) | undefined
    const followSaved = (bankId?: string) => {
      if (!bankId) return
      leaveEditors = manager.joinEditors(bankId)
      // Only an address without a bank's id is replaced. `isAt` then recognises the new route by
      // `categoryObjectId`, so the page object survives with what is written in it.
      if (page.params[0] === 'directory' || !page.params[0]) AppRouter.replace(addressOf(page), true, { savedFrom: '' })
    }
    const stop = reaction(() => manager.entity.objectId, followSaved, { fireImmediately: true })
    const stopGuarding = guardLeaving(
      () => manager.isModified && !page.isGivenUp,
      () => page.mayLeave(),
    )
    // While the browser asks, the school may already get it.
    const handleUnload = () => manager.isModified && void page.savePendingChanges()
    window.addEventListener('beforeunload', handleUnload)
    const stopKeeping = manager.keepQuestion()
    void manager.open()
    return () => {
      stopKeeping()
      window.removeEventListener('beforeunload', handleUnload)
      stopGuarding()
      stop()
      leaveEditors?.()
    }
  }, [page])

  return <BankScreen key={page.params.join('/')} page={page} />
}

export default DnDContext(ItemBankBuilderPage)

/** After its first save a new bank goes by its id. */
function isAt({ params, manager }: BankPage, route: readonly string[]): boolean {
  return params.join('/') === route.join('/') || (Boolean(route[0]) && route[0] === manager.entity.categoryObjectId)
}

function addressOf({ params, manager }: BankPage): string {
  return `/${ROUTES.EDIT_BANK}/${manager.entity.categoryObjectId ?? params.join('/')}`
}
