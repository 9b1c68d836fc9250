import { reaction } from 'mobx'
import { useEffect, useState } from 'react'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import type { RouteProps } from '#foundation/routing/AppRoutes.tsx'
import { ROUTES } from '#foundation/routing/ROUTES.ts'
import { DnDContext } from '#ui-kit/controls/dnd/DnDContext.tsx'
import { BankPage } from './BankPage.ts'
import { BankScreen } from './BankScreen.tsx'

/** A bank that the address has left before its changes could be saved. The teacher is brought back to it. */
let returning: BankPage | undefined

/** The bank that the address names, or a new one for a folder. */
function ItemBankBuilderPage({ params }: RouteProps) {
  const open = () => (returning && isAt(returning, params) ? returning : new BankPage(params))
  const [page, setPage] = useState(open)
  if (!isAt(page, params)) setPage(open())

  useEffect(() => {
    const { manager } = page
    let leaveEditors: (() => void) | undefined
    const followSaved = (bankId?: string) => {
      if (!bankId) return
      leaveEditors = manager.joinEditors(bankId)
      if (page.params[0] === 'directory' || !page.params[0]) AppRouter.replace(addressOf(page), true, { savedFrom: '' })
    }
    const stop = reaction(() => manager.entity.objectId, followSaved, { fireImmediately: true })
    const handleUnload = (event: Event) => {
      if (page.isGivenUp || !manager.isModified) return
      event.preventDefault()
      void page.savePendingChanges()
    }
    returning = undefined
    void manager.open()
    window.addEventListener('beforeunload', handleUnload)
    return () => {
      window.removeEventListener('beforeunload', handleUnload)
      stop()
      void saveOrReturn(page)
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

/** The browser's own buttons can't be held up, so what they leave behind is saved afterwards. */
async function saveOrReturn(page: BankPage): Promise<void> {
  page.set({ promptables: [] })
  if (page.isGivenUp || (await page.savePendingChanges())) return
  const goal = AppRouter.route
  returning = page
  page.set({ leaving: () => AppRouter.replace(goal) })
  AppRouter.navigate(addressOf(page))
}
