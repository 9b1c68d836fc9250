import clsx from 'clsx'
import {
  Children,
  cloneElement,
  isValidElement,
  type KeyboardEvent,
  memo,
  type ReactElement,
  type ReactNode,
  type SyntheticEvent,
  useId,
  useState,
} from 'react'

export interface OVAriaAccordionProps {
  wrapperCls?: string
  /** Joined to the accordion's own class without a space. */
  variantCls?: string
  /** Only one item is open at a time. */
  accordion?: boolean
  /** Heading level of every title. */
  titleAriaLevel?: number
  /** Told of the positions of the open items whenever they change. */
  onChange?: (openItems: number[]) => unknown
  children?: ReactNode
}

/** Titles that open and close the contents below them. */
export const OVAriaAccordion = memo(function OVAriaAccordion({
  wrapperCls = '',
  variantCls = '',
  accordion = true,
  titleAriaLevel = 2,
  onChange,
  children,
}: OVAriaAccordionProps) {
  const [openItems, setOpenItems] = useState<number[]>([])
  const toggle = (position: number) => {
    const others = openItems.filter((item) => item !== position)
    const kept = accordion ? [] : others
    const next = openItems.includes(position) ? others : [...kept, position]
    setOpenItems(next)
    onChange?.(next)
  }
  return (
    <div className={clsx(`ov-aria-accordion${variantCls}`, wrapperCls)}>
      {Children.toArray(children)
        .filter((item) => isValidElement<OVAriaAccordionItemProps>(item))
        .map((item, position) =>
          cloneElement(item, {
            accordion,
            titleAriaLevel,
            expanded: openItems.includes(position) && !item.props.disabled,
            onClick: () => toggle(position),
          }),
        )}
    </div>
  )
})

export interface OVAriaAccordionItemProps {
  wrapperCls?: string
  titleAriaLevel?: number
  disabled?: boolean
  accordion?: boolean
  /** This and `onClick` come from the accordion. */
  expanded?: boolean
  onClick?: (event: SyntheticEvent) => unknown
  children?: ReactNode
}

export const OVAriaAccordionItem = memo(function OVAriaAccordionItem({
  wrapperCls = '',
  titleAriaLevel = 2,
  disabled,
  expanded = false,
  onClick,
  children,
}: OVAriaAccordionItemProps) {
  const id = useId()
  const titleId = `accordion__title-${id}`
  const bodyId = `accordion__body-${id}`
  const propsOf: Record<string, object> = {
    [TITLE]: { id: titleId, ariaControls: bodyId, onClick, ariaLevel: titleAriaLevel, disabled },
    [BODY]: { id: bodyId },
  }
  return (
    <div className={clsx('ov-aria-accordion__item', wrapperCls)}>
      {Children.toArray(children).map((child) => {
        // Page elements know nothing of `expanded`.
        if (!isValidElement(child) || typeof child.type === 'string') return child
        return cloneElement(child as ReactElement<{ expanded?: boolean }>, { expanded, ...propsOf[markerOf(child)] })
      })}
    </div>
  )
})

/** By these marks the item finds its title and its body, also those that pages derive. */
const TITLE = 'AccordionItemTitle'
const BODY = 'AccordionItemBody'

const markerOf = ({ type }: ReactElement) => (type as { accordionElementName?: string }).accordionElementName ?? ''

export interface OVAriaAccordionItemTitleProps {
  wrapperCls?: string
  ariaLevel?: number
  disabled?: boolean
  showIcon?: boolean
  /** This and the following come from the item. */
  id?: string
  ariaControls?: string
  expanded?: boolean
  onClick?: (event: SyntheticEvent) => unknown
  children?: ReactNode
}

export const OVAriaAccordionItemTitle = Object.assign(
  memo(function OVAriaAccordionItemTitle({
    wrapperCls = '',
    ariaLevel = 2,
    disabled = false,
    showIcon = true,
    id,
    ariaControls,
    expanded = false,
    onClick,
    children,
  }: OVAriaAccordionItemTitleProps) {
    const handleActivation = (event: SyntheticEvent) => {
      event.preventDefault()
      if (!disabled) onClick?.(event)
    }
    const handleKeyDown = (event: KeyboardEvent) => {
      if (event.key === 'Enter' || event.key === ' ') handleActivation(event)
    }
    return (
      // biome-ignore lint/a11y/useSemanticElements: the heading's level is the page's choice
      <div
        id={id}
        className={clsx('ov-aria-accordion__title', expanded && 'mod-active', wrapperCls)}
        role="heading"
        aria-level={ariaLevel}
      >
        {/* biome-ignore lint/a11y: pages style these titles as links; both ways of pressing one are handled */}
        <a
          className="ov-aria-accordion__title-trigger"
          role="button"
          aria-expanded={expanded}
          aria-controls={ariaControls}
          aria-disabled={disabled}
          tabIndex={disabled ? -1 : 0}
          // biome-ignore lint/a11y/useValidAnchor: as above
          onClick={handleActivation}
          onKeyDown={handleKeyDown}
        >
          <span className="ov-aria-accordion__title-content">{children}</span>
          {showIcon && (
            <span className={clsx('ov-aria-accordion__title-icon', expanded ? 'mod-collapse' : 'mod-expand')} />
          )}
        </a>
      </div>
    )
  }),
  { accordionElementName: TITLE },
)

export interface OVAriaAccordionItemBodyProps {
  wrapperCls?: string
  /** This and `expanded` come from the item. */
  id?: string
  expanded?: boolean
  children?: ReactNode
}

export const OVAriaAccordionItemBody = Object.assign(
  memo(function OVAriaAccordionItemBody({
    wrapperCls = '',
    id = '',
    expanded = false,
    children,
  }: OVAriaAccordionItemBodyProps) {
    return (
      <div
        id={id}
        className={clsx('ov-aria-accordion__item-body', !expanded && 'mod-collapsed', wrapperCls)}
        aria-hidden={!expanded}
      >
        <div className="ov-aria-accordion__item-body-inner">{children}</div>
      </div>
    )
  }),
  { accordionElementName: BODY },
)
