import clsx from 'clsx'
import type { ReactNode } from 'react'
import { BaseComponent, type BaseProps } from '#foundation/components/BaseComponent.tsx'
import { orVantaAppQuery } from '#foundation/hosts/orVantaAppQuery.ts'
import { AppConfig } from '#foundation/users/AppConfig.ts'
import { UserStore } from '#foundation/users/UserStore.ts'
import { LoadingSpinner } from '#ui-kit/elements/states/loading.tsx'
import { LandingHeader } from './header/LandingHeader.tsx'

export interface MainWrapperProps extends BaseProps {
  config?: { useChildren?: boolean }
  /** The page runs inside the presentation add-in, which has a header of its own. */
  isKestrionBrowser?: boolean
  /** The page's first heading, where the page itself shows none. */
  heading?: string
  children?: ReactNode
}

/** The frame of the main pages: the header, and the page below it, which needs no `main` of its own. */
export class MainWrapper extends BaseComponent<MainWrapperProps> {
  static override get defaultProps(): MainWrapperProps {
    return { responsive: true, isKestrionBrowser: orVantaAppQuery.isPptPlugin() }
  }

  override render(): ReactNode {
    const { config, isKestrionBrowser, heading, children } = this.props
    const isStudent = UserStore.isStudent()
    return (
      <div className={clsx('landing-page', isStudent && 'student-app', isKestrionBrowser && 'kestrion-browser')}>
        {!isKestrionBrowser && (
          <LandingHeader
            hasJewels={UserStore.isAuthenticated()}
            mobileMode={this.state.resolution === BaseComponent.RESOLUTION.SMALL}
            showSessionButton={!isStudent && AppConfig.isCloudEnabled()}
          />
        )}
        <main className="landing-body module-wrapper">
          {heading && <h1 className="ov-hidden-label">{heading}</h1>}
          {config?.useChildren ? children : <LoadingSpinner />}
        </main>
      </div>
    )
  }
}
