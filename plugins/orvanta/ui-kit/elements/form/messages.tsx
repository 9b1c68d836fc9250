/*
 * Draws the short messages that stand by a field: one for an error, and one whose look follows its
 * type.
 */
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'

export interface ValidationMessageProps extends BaseProps {
  valid?: unknown
  message?: string
}

/** A field's error, there only while the field is invalid. */
export class ValidationMessage extends BaseComponent<ValidationMessageProps> {
  override render(): ReactNode {
    const { valid = true, message } = this.props
    // Only `true` itself, or leaving `valid` out, hides the message. Other values show it, truthy
    // ones such as 1 included.
    if (valid === true) return null
    return (
      <div className="help-block error active">
        <p>{message}</p>
      </div>
    )
  }
}

export interface HelpBlockProps extends BaseProps {
  /**
   * Goes into the class list as it is, so it also takes names outside TYPES.
   */
  type?: string
  /**
   * Adds the `active` class only; the text is drawn either way.
   */
  isActive?: boolean
  description?: string
  wrapperCls?: string
}

/** A line that tells of success, of an error, or just more. */
export class HelpBlock extends BaseComponent<HelpBlockProps> {
  /**
   * Must stay above `defaultProps`: static fields are set in order, and the defaults read it.
   */
  static readonly CONSTANTS = { TYPES: { SUCCESS: 'success', INFO: 'info', ERROR: 'error' }, ACTIVE: 'active' }

  static override readonly defaultProps: HelpBlockProps = {
    ...BaseComponent.defaultProps,
    type: HelpBlock.CONSTANTS.TYPES.SUCCESS,
    isActive: true,
    description: '',
    wrapperCls: '',
  }

  override render(): ReactNode {
    const { type, isActive, description, wrapperCls } = this.props
    return (
      <div className={clsx('help-block', type, isActive && HelpBlock.CONSTANTS.ACTIVE, wrapperCls)}>
        <p>{description}</p>
      </div>
    )
  }
}
