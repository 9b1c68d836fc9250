import clsx from 'clsx'
import type { ReactNode } from 'react'
import { Logo } from './Logo.tsx'
import { ShellButton, type ShellButtonProps } from './ShellButton.tsx'
import './window.css'

export interface WindowProps {
  wrapperCls?: string
  /** Without a title there is no header. */
  title?: string
  subText?: string
  actions?: ShellButtonProps[]
  children?: ReactNode
}

/** The frame of the first-run pages: a title, the contents, and a footer with what the user can do. */
export function Window({ wrapperCls = '', title = '', subText = '', actions, children }: WindowProps) {
  return (
    <div className={clsx('window', wrapperCls)}>
      {title && (
        <header className="window-header">
          <h1>{title}</h1>
          <p>{subText}</p>
        </header>
      )}
      <main className="window-body">{children}</main>
      <footer className="window-footer">
        <Logo />
        {actions?.map((action) => (
          <ShellButton key={action.text} {...action} />
        ))}
      </footer>
    </div>
  )
}
