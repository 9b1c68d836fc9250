/*
 * Builds items that open and close out of nested parts which talk through two contexts. The outer
 * part supplies what a press does, the inner one whether the item is open, and the header and
 * content read these wherever they stand below. Nothing here keeps the open state: a press only
 * tells the owner, who must pass a new `toggled` for anything to move. The form sections at the
 * end are put together from the same parts.
 */
import clsx from 'clsx'
import {
  Children,
  createContext,
  isValidElement,
  memo,
  type ReactElement,
  type ReactNode,
  type SyntheticEvent,
  useContext,
  useId,
} from 'react'

interface Fold {
  toggled: boolean
  title?: string
  /**
   * Ties the header button's `aria-controls` to the `id` of the content it opens.
   */
  contentId?: string
}

/**
 * With these defaults a header outside an accordion can be pressed without effect, and parts
 * outside an inner item count as closed.
 */
const ToggleContext = createContext<(event: SyntheticEvent) => void>(() => {})
const FoldContext = createContext<Fold>({ toggled: false })

export interface AccordionProps<Key = number> {
  wrapperCls?: string
  /** What `onItemToggled` names the item by. */
  idx: Key
  onItemToggled?: (event: SyntheticEvent, idx: Key) => unknown
  children?: ReactNode
}

/** One item that opens and closes; its owner keeps the state. */
export function Accordion<Key = number>({ wrapperCls, idx, onItemToggled, children }: AccordionProps<Key>) {
  // The key is bound here, so the header can pass on its bare click event without knowing which
  // item it is in.
  return (
    <ToggleContext value={(event) => void onItemToggled?.(event, idx)}>
      <div className={clsx('ov-accordion', wrapperCls)}>{children}</div>
    </ToggleContext>
  )
}

export interface AccordionInnerProps {
  title?: string
  toggled?: boolean
  children?: ReactNode
}

export const AccordionInner = memo(function AccordionInner({ title, toggled = false, children }: AccordionInnerProps) {
  // Made anew for each item, so several accordions on a page don't share an id.
  const contentId = useId()
  return (
    <FoldContext value={{ toggled, title, contentId }}>
      <div className={clsx('acc-item', toggled && 'mod-toggled')}>{children}</div>
    </FoldContext>
  )
})

export const AccordionHeader = memo(function AccordionHeader({ children }: { children?: ReactNode }) {
  const { toggled, title, contentId } = useContext(FoldContext)
  return (
    <button
      type="button"
      className="acc-trigger"
      title={title}
      aria-expanded={toggled}
      aria-controls={contentId}
      onClick={useContext(ToggleContext)}
    >
      <span className="acc-header">{children}</span>
      <span className={toggled ? 'p-icon-caret-up' : 'p-icon-caret-down'} />
    </button>
  )
})

/**
 * Closed content is hidden but stays mounted, so what was typed in it is still there when it opens
 * again.
 */
export const AccordionContent = memo(function AccordionContent({ children }: { children?: ReactNode }) {
  const { toggled, contentId } = useContext(FoldContext)
  return (
    <div id={contentId} className="acc-content" hidden={!toggled}>
      {children}
    </div>
  )
})

export interface SectionAccordionProps {
  wrapperCls?: string
  /** Told of the key of the section whose title was pressed. */
  onItemToggled?: (key: string | null) => unknown
  /** Sections that say their own `title` and whether they are `toggled` open. */
  children?: ReactNode
}

/** The sections of a form below each other, each under a title that opens it. */
export const SectionAccordion = memo(function SectionAccordion({
  wrapperCls,
  onItemToggled,
  children,
}: SectionAccordionProps) {
  const sections: ReactElement<AccordionInnerProps>[] = []
  // `Children.toArray` would rewrite the keys, 'scoring' into '.$scoring', and the owner would be
  // told a key it never gave. `forEach` hands over each child as written. Text and empty children
  // are dropped; a section without a key is reported as null, so sections need keys of their own.
  Children.forEach(children, (child) => {
    if (isValidElement<AccordionInnerProps>(child)) sections.push(child)
  })
  return (
    <div className={clsx('ov-section-accordion', wrapperCls)}>
      {sections.map((section) => (
        <Accordion key={section.key} idx={section.key} onItemToggled={(_, key) => onItemToggled?.(key)}>
          <AccordionInner toggled={section.props.toggled}>
            <AccordionHeader>{section.props.title}</AccordionHeader>
            <AccordionContent>{section}</AccordionContent>
          </AccordionInner>
        </Accordion>
      ))}
    </div>
  )
})
