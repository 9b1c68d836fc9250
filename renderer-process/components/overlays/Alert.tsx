import clsx from 'clsx'
import { useEffect, useState } from 'react'
import { i18n } from '#common/shell/i18n.ts'
import { pressByKey } from '../pressByKey.ts'
import { Transition } from '../Transition.tsx'

export type AlertType = 'success' | 'warning' | 'error' | ''

const types: Record<string, string> = { success: 'alert-success', warning: 'alert-warning', error: 'alert-danger' }
const shownMs = 3000

export interface AlertProps {
  message?: string
  /** Stays until the user closes it; else it goes by itself. */
  isDismissible?: boolean
  type?: AlertType
}

/** A message for a short time. A new message takes a new alert: one that has gone doesn't come back. */
export function Alert({ message = '', isDismissible = false, type = '' }: AlertProps) {
  const [showAlert, setShowAlert] = useState(message !== '')
  const [goesByItself] = useState(showAlert && !isDismissible)
  useEffect(() => {
    if (!goesByItself) return
    const timer = setTimeout(() => setShowAlert(false), shownMs)
    return () => clearTimeout(timer)
  }, [goesByItself])
  return (
    <Transition name="fade">
      {showAlert && (
        <div className="alert-position">
          <div role="status" className={clsx('alert alert-dismissible', types[type])}>
            {isDismissible && (
              // biome-ignore lint/a11y/useSemanticElements: a button here would take the look of the panel's buttons
              <span
                role="button"
                tabIndex={0}
                aria-label={i18n.components.panel.close}
                className="close p-icon-times"
                onClick={() => setShowAlert(false)}
                onKeyDown={pressByKey}
              />
            )}
            {message}
          </div>
        </div>
      )}
    </Transition>
  )
}
