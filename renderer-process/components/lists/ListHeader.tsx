import clsx from 'clsx'
import { ShellButton, type ShellButtonProps } from '../ShellButton.tsx'

export interface ListHeaderProps {
  buttonsLeft?: ShellButtonProps[]
  buttonsRight?: ShellButtonProps[]
  wrapperCls?: string
}

/** Buttons above a list, at both ends of the line. */
export function ListHeader({ buttonsLeft = [], buttonsRight = [], wrapperCls = '' }: ListHeaderProps) {
  return (
    <div role="toolbar" className={clsx('list-toolbar', wrapperCls)}>
      <ButtonRow buttons={buttonsLeft.map((button) => ({ type: 0, ...button }))} />
      <ButtonRow buttons={buttonsRight.map((button) => ({ type: 0, ...button }))} />
    </div>
  )
}

/** Buttons over the whole width. */
export function ToolbarFull({ buttons = [], wrapperCls = '' }: { buttons?: ShellButtonProps[]; wrapperCls?: string }) {
  return (
    <div role="toolbar" className={clsx('list-toolbar mod-full', wrapperCls)}>
      <ButtonRow buttons={buttons} />
    </div>
  )
}

function ButtonRow({ buttons }: { buttons: ShellButtonProps[] }) {
  return (
    <div className="list-toolbar__group">
      {buttons.map((button, place) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a button has no other name than its place
        <ShellButton key={place} {...button} />
      ))}
    </div>
  )
}
