import { observable, runInAction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { Component, type ReactNode, useLayoutEffect } from 'react'
import { createPortal } from 'react-dom'
import { createRoot } from 'react-dom/client'

interface Drawable {
  _tplContent(): ReactNode
}

let nextKey = 1

/** The views that are drawn inside one element, as part of the React tree around it: its contexts reach them. */
export class Outlet {
  readonly drawings = observable.array<Drawing>([], { deep: false })
}

/** One view in the page. Other views may be drawn inside it. */
export class Drawing extends Outlet {
  readonly key = `${nextKey++}`
  readonly element: HTMLElement
  readonly view: Drawable
  /** Settles once the template stands in the page; false if the view was removed before that. */
  readonly drawn: Promise<boolean>
  settle!: (isDrawn: boolean) => void
  fail!: (error: unknown) => void
  private outlet: Outlet | undefined

  constructor(view: Drawable, element: HTMLElement, container: Element) {
    super()
    this.view = view
    this.element = element
    this.drawn = new Promise((resolve, reject) => {
      this.settle = resolve
      this.fail = reject
    })
    outlets.set(element, this)
    this.moveTo(container)
  }

  moveTo(container: Element): void {
    container.append(this.element)
    const outlet = findOutlet(container)
    if (outlet === this.outlet) return
    runInAction(() => {
      this.outlet?.drawings.remove(this)
      outlet.drawings.push(this)
    })
    this.outlet = outlet
  }

  remove(): void {
    this.element.remove()
    runInAction(() => this.outlet?.drawings.remove(this))
    this.settle(false)
  }
}

const outlets = new WeakMap<Element, Outlet>()

/** Views that are rendered into the element, or deeper, belong to this outlet from now on. */
export function setOutlet(element: Element, outlet: Outlet): void {
  outlets.set(element, outlet)
}

/** Draws an outlet's views where they belong, whatever the place of this component. */
export const OutletViews = observer(function OutletViews({ outlet }: { outlet: Outlet }) {
  return outlet.drawings.map((drawing) =>
    createPortal(
      <Guard key={drawing.key} onError={drawing.fail}>
        <DrawnView drawing={drawing} />
      </Guard>,
      drawing.element,
      drawing.key,
    ),
  )
})

function DrawnView({ drawing }: { drawing: Drawing }) {
  useLayoutEffect(() => drawing.settle(true), [drawing])
  return (
    <>
      <Template view={drawing.view} />
      <OutletViews outlet={drawing} />
    </>
  )
}

const Template = observer(function Template({ view }: { view: Drawable }) {
  return view._tplContent()
})

/** A view whose template fails must not take the screen around it along. */
class Guard extends Component<{ onError: (error: unknown) => void; children: ReactNode }, { hasFailed: boolean }> {
  override state = { hasFailed: false }

  static getDerivedStateFromError() {
    return { hasFailed: true }
  }

  override componentDidCatch(error: unknown) {
    this.props.onError(error)
  }

  override render() {
    return this.state.hasFailed ? null : this.props.children
  }
}

/** For views that no other screen surrounds. */
let pageOutlet: Outlet | undefined

function findOutlet(container: Element | null): Outlet {
  for (let element = container; element; element = element.parentElement) {
    const outlet = outlets.get(element)
    if (outlet) return outlet
  }
  if (!pageOutlet) {
    pageOutlet = new Outlet()
    createRoot(document.createElement('div')).render(<OutletViews outlet={pageOutlet} />)
  }
  return pageOutlet
}
