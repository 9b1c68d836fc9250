import { draggable, dropTargetForElements } from '@atlaskit/pragmatic-drag-and-drop/element/adapter'
import { disableNativeDragPreview } from '@atlaskit/pragmatic-drag-and-drop/element/disable-native-drag-preview'
import { setCustomNativeDragPreview } from '@atlaskit/pragmatic-drag-and-drop/element/set-custom-native-drag-preview'
import {
  type ComponentType,
  Fragment,
  type FragmentInstance,
  type RefCallback,
  useLayoutEffect,
  useRef,
  useState,
} from 'react'
import { createPortal, flushSync } from 'react-dom'

/** A dragged or hovered component as its owners see it: by the properties that it was drawn with. */
export interface DnDElement<P = Record<string, unknown>> {
  props: P
}

export interface DnDOptions {
  draggable?: boolean
  droppable?: boolean
}

/** What the owner of a draggable component may pass besides the component's own properties. */
export interface DnDProps<P> {
  canDrag?: boolean | ((props: P) => boolean)
  canReceiveDrop?: (dragged: DnDElement<P>) => boolean
  /** Called on the dragged component, with the target and the place where the pointer was. */
  onDrop?: (dragged: DnDElement<P>, target: DnDElement<P>, pointer: object) => unknown
  /** Draws the component again, with `isDraggingPreview`, under the pointer; false draws nothing there. */
  enableDraggingPreview?: boolean
}

/** What a wrapped component learns of the drag. */
export interface DnDState {
  isDragging: boolean
  isBeingHovered: boolean
  isDroppable: boolean
  droppable: boolean
  isDraggingPreview?: boolean
  connectDragSource: RefCallback<HTMLElement>
  connectDropTarget: RefCallback<HTMLElement>
  connectDragPreview: RefCallback<HTMLElement>
  wrapperComponentRef?: RefCallback<HTMLElement>
}

type Draggable<P> = ComponentType<Omit<P, keyof DnDState> & DnDProps<P>>

/** The component as a drag source and a drop target for all components of the same type. */
export function DnD<P extends object>(type: string, view: ComponentType<P>, options: DnDOptions = {}): Draggable<P> {
  return wrap(type, view, options, false)
}

/** The same for a component that says itself, through `wrapperComponentRef`, which element is dragged. */
export function DnDWrapper<P extends object>(
  type: string,
  view: ComponentType<P>,
  options: DnDOptions = {},
): Draggable<P> {
  return wrap(type, view, options, true)
}

const NOT_HOVERED = { isBeingHovered: false, isDroppable: false }

function wrap<P extends object>(type: string, View: ComponentType<P>, roles: DnDOptions, namesRoot: boolean) {
  const { draggable: isSource = true, droppable: isTarget = true } = roles

  return function DraggableView(props: Omit<P, keyof DnDState> & DnDProps<P>) {
    const self = useRef<DnDElement<typeof props>>({ props })
    const [fragment, setFragment] = useState<FragmentInstance | null>(null)
    const [root, setRoot] = useState<HTMLElement | null>(null)
    const [source, connectDragSource] = useState<HTMLElement | null>(null)
    const [target, connectDropTarget] = useState<HTMLElement | null>(null)
    const [preview, connectDragPreview] = useState<HTMLElement | null>(null)
    const [isDragging, setDragging] = useState(false)
    const [hover, setHover] = useState(NOT_HOVERED)
    const [previewHolder, setPreviewHolder] = useState<HTMLElement | null>(null)

    useLayoutEffect(() => {
      self.current.props = props
      if (fragment) setRoot(firstElementOf(fragment))
    })

    const sourceElement = source ?? root
    useLayoutEffect(() => {
      if (!isSource || !sourceElement) return
      return draggable({
        element: sourceElement,
        canDrag: () => mayDrag(self.current.props),
        getInitialData: () => ({ type, element: self.current }),
        onGenerateDragPreview: ({ nativeSetDragImage }) => {
          const { enableDraggingPreview } = self.current.props
          if (enableDraggingPreview === false) disableNativeDragPreview({ nativeSetDragImage })
          else if (preview) nativeSetDragImage?.(preview, 0, 0)
          else if (enableDraggingPreview) {
            setCustomNativeDragPreview({
              nativeSetDragImage,
              render: ({ container }) => {
                flushSync(() => setPreviewHolder(container))
                return () => setPreviewHolder(null)
              },
            })
          }
        },
        onDragStart: () => setDragging(true),
        onDrop: ({ location: { current } }) => {
          setDragging(false)
          const goal = current.dropTargets[0]?.data.element as DnDElement<typeof props> | undefined
          if (goal && accepts(goal, self.current)) {
            self.current.props.onDrop?.(self.current as DnDElement<never>, goal as DnDElement<never>, current.input)
          }
        },
      })
    }, [sourceElement, preview])

    const targetElement = target ?? root
    useLayoutEffect(() => {
      if (!isTarget || !targetElement) return
      return dropTargetForElements({
        element: targetElement,
        canDrop: ({ source: { data } }) => data.type === type,
        getData: () => ({ element: self.current }),
        onDragEnter: ({ source: { data } }) =>
          setHover({ isBeingHovered: true, isDroppable: accepts(self.current, data.element as DnDElement) }),
        onDragLeave: () => setHover(NOT_HOVERED),
        onDrop: () => setHover(NOT_HOVERED),
      })
    }, [targetElement])

    const { canDrag, canReceiveDrop, onDrop, ...own } = props
    const drawn = {
      ...own,
      ...hover,
      isDragging,
      droppable: isTarget,
      connectDragSource,
      connectDropTarget,
      connectDragPreview,
      ...(namesRoot && { wrapperComponentRef: setRoot }),
    } as unknown as P
    return (
      <>
        {/* biome-ignore lint/complexity/noUselessFragments: its ref finds the view's element */}
        <Fragment ref={namesRoot ? undefined : setFragment}>
          <View {...drawn} />
        </Fragment>
        {previewHolder && createPortal(<View {...drawn} {...PREVIEW} />, previewHolder)}
      </>
    )
  }
}

/** The copy under the pointer must not take the roles of the component that it shows. */
const PREVIEW = {
  isDraggingPreview: true,
  connectDragSource: () => {},
  connectDropTarget: () => {},
  connectDragPreview: () => {},
  wrapperComponentRef: () => {},
}

function mayDrag({ canDrag = true, ...props }: DnDProps<never>): boolean {
  return typeof canDrag === 'function' ? canDrag(props as never) : canDrag
}

function accepts(target: DnDElement<DnDProps<never>>, dragged: DnDElement<object>): boolean {
  return target !== dragged && (target.props.canReceiveDrop?.(dragged as never) ?? true)
}

/** A fragment hands its elements only to observers. */
function firstElementOf(fragment: FragmentInstance): HTMLElement | null {
  const elements: Element[] = []
  const observer = { observe: (element: Element) => elements.push(element), unobserve: () => {}, disconnect: () => {} }
  fragment.observeUsing(observer as unknown as ResizeObserver)
  fragment.unobserveUsing(observer as unknown as ResizeObserver)
  return (elements[0] as HTMLElement | undefined) ?? null
}
