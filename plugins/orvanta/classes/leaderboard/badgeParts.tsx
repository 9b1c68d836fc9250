/*
 * Draws small parts for badges: a picture, a figure of points and the notice for an empty list.
 * Each works from its props, with addresses mapped by the environment and texts taken from the
 * language strings. The notice also depends on who is looking.
 */
import './badges.css'
import clsx from 'clsx'
import { lang } from '#foundation/locale/lang.ts'
import { Environment } from '#foundation/rest/Environment.ts'
import { UserContext } from '#foundation/users/UserContext.ts'
import { EmptyState } from '#ui-kit/elements/states/EmptyState.tsx'
import type { PeriodName } from './periods.ts'

/** Its name stands beside it. */
export function BadgePicture({ address, isLarge }: { address: string; isLarge?: boolean }) {
  return (
    <img className={clsx('ov-badge-picture', isLarge && 'mod-large')} src={Environment.getMappedURL(address)} alt="" />
  )
}

/**
 * Only a figure below zero gets the `negative` class, so 0 looks like a gain. The `bdi` keeps a
 * minus sign with its digits inside right-to-left text.
 */
export function PointsMark({ points }: { points: number }) {
  return (
    <bdi
      className={clsx('ov-points object-count ov-num', points < 0 && 'negative')}
      title={lang.class.badgeList.sort.points}
    >
      {points}
    </bdi>
  )
}

export function BadgeListEmptyState({ period }: { period: PeriodName }) {
  const { header, noneInPeriod, createDescription, awardDescription } = lang.class.badgeList.empty.badges
  // There may be some from before.
  if (period !== 'start') return <EmptyState wrapperCls="p-icon-trophy" title={noneInPeriod} description="" />
  // A student sees the heading alone, since both descriptions are for those who make and award
  // badges.
  const isStudent = UserContext.isStudent()
  return (
    <EmptyState wrapperCls="p-icon-trophy" title={header} description={isStudent ? '' : createDescription}>
      {!isStudent && <p>{awardDescription}</p>}
    </EmptyState>
  )
}
