import clsx from 'clsx'
import { type ComponentType, type ReactElement, useEffect, useRef, useState } from 'react'
import { type IconConfig, ListItemIcon, type ListItemIconProps } from './ListItemIcon.tsx'

export interface RightAction<Data> {
  iconCls: string
  label?: string
  onClick: (data: Data, action: RightAction<Data>) => unknown
}

export interface ListItemProps<Data> {
  /** A text gets as many lines as it needs to be told from others. */
  title: string | ReactElement
  /** One line, or a list of short facts. */
  description?: string | string[]
  iconConfig?: IconConfig
  IconComponent?: ComponentType<ListItemIconProps>
  data?: Data
  onListItemClick?: (data: Data) => unknown
  disabled?: boolean
  /** What a press has begun is under way. */
  isBusy?: boolean
  /** A row that swipes out shows its actions only while it is open. */
  mode?: 'swipeout' | ''
  open?: boolean
  hasCheckbox?: boolean
  isChecked?: boolean
  rightActions?: Array<RightAction<Data>>
  wrapperCls?: string
}

/** A row of a list: icon, texts, and buttons at its end. */
export function ListItem<Data extends object>({
  title,
  description = '',
  iconConfig,
  IconComponent = ListItemIcon,
  data = {} as Data,
  onListItemClick,
  disabled = false,
  isBusy = false,
  mode = '',
  open = false,
  hasCheckbox = false,
  isChecked = false,
  rightActions = [],
  wrapperCls = '',
}: ListItemProps<Data>) {
  const actions = useRef<HTMLDivElement>(null)
  const [shift, setShift] = useState(0)
  const swipesOut = mode === 'swipeout'
  const shiftFor = (isOpen: boolean) => (swipesOut && isOpen ? (actions.current?.offsetWidth ?? 0) : 0)

  // Another row that opens closes this one, without a click here.
  // biome-ignore lint/correctness/useExhaustiveDependencies: the width is measured when it is needed
  useEffect(() => setShift(shiftFor(open)), [open])

  const handleClick = () => {
    if (disabled) return
    setShift(shiftFor(!open))
    onListItemClick?.(data)
  }

  const content = (
    <>
      {iconConfig && <IconComponent config={isBusy ? { ...iconConfig, iconCls: 'p-icon-spinner' } : iconConfig} />}
      <span className="shell-row__texts">
        <span className="shell-row__title">
          {typeof title === 'string' ? (
            <bdi className="ov-cut mod-lines" title={title}>
              {title}
            </bdi>
          ) : (
            title
          )}
        </span>
        {[description].flat().map(
          (text) =>
            text && (
              <span key={text} className="shell-row__description">
                {text}
              </span>
            ),
        )}
      </span>
    </>
  )
  const direction = document.body.classList.contains('rtl') ? 1 : -1
  return (
    <div className={clsx('shell-row', { disabled, 'mod-swipeout': swipesOut, open: swipesOut && open }, wrapperCls)}>
      <div className="shell-row__front" style={shift ? { transform: `translateX(${direction * shift}px)` } : undefined}>
        {hasCheckbox ? (
          <label className="checkbox-column">
            <input type="checkbox" checked={isChecked} disabled={disabled} onChange={handleClick} />
            <span className="shell-row__content">{content}</span>
          </label>
        ) : (
          <button
            type="button"
            className="shell-row__content"
            aria-disabled={disabled}
            aria-busy={isBusy || undefined}
            onClick={handleClick}
          >
            {content}
          </button>
        )}
      </div>
      {rightActions.length > 0 && (
        <div ref={actions} className="shell-row__actions">
          {rightActions.map((action) => (
            <button
              key={action.iconCls}
              type="button"
              className={action.iconCls}
              aria-label={action.label}
              title={action.label}
              onClick={() => action.onClick(data, action)}
            />
          ))}
        </div>
      )}
    </div>
  )
}
