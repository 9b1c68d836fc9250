/*
 * Draws the instructions for joining a class: the address, a separate code where students sign up
 * by themselves, a hint where the server is local, and a foldable list of steps for naming
 * handsets. What it shows about the session comes in through props, while texts come from `lang`
 * and the support page from the tenant's configuration. The accordion holds only the loading state
 * of its button; whether naming runs is decided above, and it learns of that through
 * `namingRoskels`.
 */
import clsx from 'clsx'
import { memo, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { TenantStore } from '#foundation/users/TenantStore.ts'
import {
  OVAriaAccordion,
  OVAriaAccordionItem,
  OVAriaAccordionItemBody,
  OVAriaAccordionItemTitle,
} from '#ui-kit/elements/accordions/OVAriaAccordion.tsx'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'

interface NamingProps {
  /**
   * Chooses only the button's caption, to stop or to start. The press is the same in both cases,
   * so the handler has to toggle.
   */
  namingRoskels?: boolean
  /**
   * The button shows its loading state until this promise settles, so it should cover the whole of
   * the work.
   */
  onNameRoskelvsClick?: () => Promise<unknown>
}

export interface ConnectionsHeaderProps extends NamingProps {
  wrapperCls?: string
  tenantJoinURL: string
  /** No other device reaches the school's server. */
  localOnly?: boolean
  /** Students sign up by themselves, and enter the code there. */
  isStudentRoster?: boolean
  /**
   * Drawn only for a student roster. In the other case `ConnectionsWithStore` has already put the
   * code at the end of the address, as in `/join/1234`, and a second copy would be noise.
   */
  sessionCode?: string
}

/** Tells students where and how to join. */
export const OVOCMConnectionsPanelHeader = memo(function OVOCMConnectionsPanelHeader(props: ConnectionsHeaderProps) {
  // `isStudentRoster` switches two things that belong together: the opening sentence, which speaks
  // of signing up, and the extra paragraph with the code to enter afterwards. The address is kept
  // left to right even where the page's language runs the other way.
  const { tenantJoinURL, localOnly, isStudentRoster, sessionCode } = props
  const { message, signUpMessage, joinMessage } = lang.elementOpenClass.connectionsPanelHeader
  return (
    <div className={clsx('ov-ocm-base-connections-panel-header', props.wrapperCls)}>
      <div className="ov-ocm-connections-panel-header-content">
        <p>{isStudentRoster ? signUpMessage : message}</p>
        <p className="ov-ocm-connections-panel-header-content__address" dir="ltr">
          {tenantJoinURL}
        </p>
        {isStudentRoster && (
          <p>
            {joinMessage} <span className="session-code">{sessionCode}</span>
          </p>
        )}
        {localOnly && <p className="ov-muted ov-small">{lang.presenter.session.localOnly}</p>}
        <OVOCMHandsetNamingAccordion
          namingRoskels={props.namingRoskels}
          onNameRoskelvsClick={props.onNameRoskelvsClick}
        />
      </div>
      <span className="ov-ocm-base-connections-panel-header__arrow" />
    </div>
  )
})

/**
 * Can be used without a handler, in which case the button does nothing lasting, and without a
 * support page, in which case the first step is plain text instead of a link.
 */
export function OVOCMHandsetNamingAccordion({ namingRoskels = false, onNameRoskelvsClick }: NamingProps) {
  const [isLoading, setIsLoading] = useState(false)
  const { title, bullets, cta, ctaStop } = lang.elementOpenClass.connectionsPanelHeader.accordion
  // The configuration may not be there, so a missing one is treated like one without a support
  // page.
  const supportPage = TenantStore.tenantConfig?.supportSiteUrl
  const handleClick = async () => {
    setIsLoading(true)
    // Without a handler this waits for `undefined`, and the loading state ends at once. Icon and
    // caption are blanked meanwhile and come back together, the caption by then following the new
    // `namingRoskels`.
    await onNameRoskelvsClick?.()
    setIsLoading(false)
  }
  return (
    <OVAriaAccordion variantCls="--open-class" titleAriaLevel={3}>
      <OVAriaAccordionItem>
        <OVAriaAccordionItemTitle>{title}</OVAriaAccordionItemTitle>
        <OVAriaAccordionItemBody>
          <ol className="ov-ocm-steps">
            <li>
              {supportPage ? (
                <a href={supportPage} target="_blank" rel="noopener noreferrer">
                  {bullets.bullet1}
                </a>
              ) : (
                bullets.bullet1
              )}
            </li>
            <li>{bullets.bullet2}</li>
            <li>{bullets.bullet3}</li>
          </ol>
          <Button
            clickableWhenLoading
            isLoading={isLoading}
            icon={isLoading ? '' : 'p-icon-play-circle'}
            text={isLoading ? '' : namingRoskels ? ctaStop : cta}
            action={handleClick}
          />
        </OVAriaAccordionItemBody>
      </OVAriaAccordionItem>
    </OVAriaAccordion>
  )
}
