import { Component, type ReactNode } from 'react'
import { MEDIA_QUERIES } from './MEDIA_QUERIES.ts'

const RESOLUTION = { SMALL: 0, MEDIUM: 1, LARGE: 2 } as const

export type PageResolution = (typeof RESOLUTION)[keyof typeof RESOLUTION]

export interface BaseProps {
  /** Renders the component again whenever the page's size class changes, with the class in `state.resolution`. */
  responsive?: boolean
}

export interface BaseState {
  resolution?: PageResolution
}

/** Base class of the newer screens: knows the page's size class and keeps the body marked with it. */
export class BaseComponent<P = object, S = object> extends Component<P & BaseProps, S & BaseState> {
  static readonly RESOLUTION = RESOLUTION
  static readonly defaultProps: BaseProps = { responsive: false }
  static pageResolution: PageResolution = RESOLUTION.LARGE

  loadedDependencies: Record<string, unknown> = {}

  constructor(props: P & BaseProps) {
    super(props)
    const state: BaseState = props.responsive ? { resolution: BaseComponent.pageResolution } : {}
    this.state = state as S & BaseState
    if (props.responsive) followResolution(this)
  }

  /** All properties but the named ones, for handing on to an inner element. */
  passthrough(omit: readonly string[]): Partial<P & BaseProps> {
    const kept = Object.entries(this.props).filter(([name]) => !omit.includes(name))
    return Object.fromEntries(kept) as Partial<P & BaseProps>
  }

  override render(): ReactNode {
    return <div />
  }
}

const responsiveInstances: Component<BaseProps, BaseState>[] = []

const SIZES = [
  { resolution: RESOLUTION.SMALL, query: MEDIA_QUERIES.SMALL, bodyClass: 'small' },
  { resolution: RESOLUTION.MEDIUM, query: MEDIA_QUERIES.MEDIUM, bodyClass: 'medium' },
  { resolution: RESOLUTION.LARGE, query: MEDIA_QUERIES.LARGE, bodyClass: 'large' },
]

/**
 * Wraps the instance's own steps instead of defining them on the base class, so that subclasses needn't call them.
 * A component that React constructs but never mounts is never followed.
 */
function followResolution(instance: Component<BaseProps, BaseState>): void {
  const { componentDidMount, componentWillUnmount } = instance
  instance.componentDidMount = () => {
    responsiveInstances.push(instance)
    const resolution = BaseComponent.pageResolution
    if (instance.state.resolution !== resolution) instance.setState({ resolution })
    componentDidMount?.call(instance)
  }
  instance.componentWillUnmount = () => {
    responsiveInstances.splice(responsiveInstances.indexOf(instance), 1)
    componentWillUnmount?.call(instance)
  }
}

function switchTo({ resolution, bodyClass }: (typeof SIZES)[number]): void {
  BaseComponent.pageResolution = resolution
  document.body.classList.remove(...SIZES.map((size) => size.bodyClass))
  document.body.classList.add(bodyClass)
  for (const instance of [...responsiveInstances]) instance.setState({ resolution })
}

if (typeof matchMedia === 'function') {
  // A width between two whole pixels, as on a scaled display, can match none.
  switchTo(SIZES.find(({ query }) => matchMedia(query).matches) ?? SIZES[2]!)
  for (const size of SIZES) {
    const list = matchMedia(size.query)
    list.addEventListener('change', () => list.matches && switchTo(size))
  }
}
