/*
 * Stacks the shortcuts, the recent drive items and, for anyone but a student, two advertisements.
 * The class, if there is one, is handed on to the recent items, which need it to offer presenting.
 */
import { useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { AppRouter } from '#foundation/routing/AppRouter.ts'
import { Bundle } from '#foundation/routing/Bundle.tsx'
import { UserContext } from '#foundation/users/UserContext.ts'
import { LegacyViewRenderer } from '#ui-kit/legacy/LegacyViewRenderer.tsx'
import { TitledCard } from '../blocks.tsx'
import type { ClassInfo } from '../ClassInfo.ts'
import { QuickFeatures } from './QuickFeatures.tsx'
import { RecentlyInDriveView } from './RecentlyInDriveView.tsx'

/**
 * The import runs when this is called, so the advertisement's code stays out of the first load.
 * Standing outside the component, the function is the same one at every draw.
 */
const loadPromoAd = async () => (await import('#marketplace/home/PromoAd.tsx')).PromoAd

/** What stands beside a feed. */
export function SidePanels({ classInfo }: { classInfo?: ClassInfo }) {
  // The role is read at the first draw and kept, so the panels do not change sides while mounted.
  const [isStudent] = useState(() => UserContext.isStudent())
  const { recent, orvantaDesktop, ovPowerPoint } = lang.class.teacher.dashboard
  return (
    <div className="ov-stack mod-beside-feed">
      <QuickFeatures isStudent={isStudent} isTeacher={!isStudent} />
      <TitledCard title={recent.header} className="mod-rows">
        <LegacyViewRenderer controller={RecentlyInDriveView} config={{ classInfo }} />
      </TitledCard>
      {!isStudent && <Ad name="desktop" texts={orvantaDesktop} />}
      {!isStudent && <Ad name="powerpoint" texts={ovPowerPoint} />}
    </div>
  )
}

interface AdProps {
  /**
   * The name goes into both the class and the route: "desktop" gives "ov-desktop-ad" and
   * "/ov-desktop". A new name needs a style and a route to match.
   */
  name: 'desktop' | 'powerpoint'
  texts: { headerTxt: string; bodyTxt: string; cta: string }
}

function Ad({ name, texts: { headerTxt, bodyTxt, cta } }: AdProps) {
  const props = {
    title: headerTxt,
    wrapperCls: `ov-${name}-ad`,
    // The header has the view's one filled button.
    ctaItems: [{ name: 'LEARN_MORE', text: cta, className: 'button button-secondary' }],
    onCTAClick: () => AppRouter.navigate(`/ov-${name}`),
  }
  return (
    <Bundle load={loadPromoAd} props={props}>
      <p>{bodyTxt}</p>
    </Bundle>
  )
}
