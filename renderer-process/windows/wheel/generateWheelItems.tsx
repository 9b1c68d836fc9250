import clsx from 'clsx'
import type { CSSProperties, ReactElement, ReactNode } from 'react'
import { EXPANDED_SIZE } from '#common/shell/wheel/sizes.ts'
import { WheelItem } from '../../components/WheelItem.tsx'

export interface WheelItemRecord {
  /** Its lower-case form is the sector's class; without a name the sector is hidden. */
  name: string
  title?: string
  icon?: string
  handler?: () => void
  count?: number | false
  loading?: boolean
  content?: ReactNode
  wrapperCls?: string
}

/**
 * Sectors of one circle. Each is a square with a corner in the hub's centre, turned and leaned into its place; its icon
 * stays upright. The squares of a half ring lie on the other side of the hub, for all of it is turned round.
 */
export function generateWheelItems(items: WheelItemRecord[], halfWheel = false): ReactElement[] {
  const step = 360 / items.length
  const centre = iconCentre(step, halfWheel)
  return items.map(({ name, title, icon, handler, count, loading, content, wrapperCls }, index) => {
    const turn = index * step
    return (
      <WheelItem
        key={turn}
        title={title}
        wrapperCls={clsx(name.toLowerCase(), wrapperCls)}
        listItemStyle={{
          transform: `rotate(${turn}deg) skew(${90 - step}deg)`,
          display: name ? undefined : 'none',
        }}
        IconRotationStyle={{
          ...centre,
          transform: `skew(${step - 90}deg) rotate(${(halfWheel ? 180 : 0) - turn}deg)`,
        }}
        wheelIcon={icon}
        wheelContent={content}
        iconCount={count}
        onWheelItemDidClick={handler}
        loading={loading}
      />
    )
  })
}

const iconRadius = 87

/** Where the middle of a sector lies in the square before that is leaned. */
function iconCentre(step: number, halfWheel: boolean): CSSProperties {
  const half = (step / 2) * (Math.PI / 180)
  const lean = (90 - step) * (Math.PI / 180)
  const up = iconRadius * Math.sin(half)
  const out = iconRadius * Math.cos(half) - up * Math.tan(lean)
  return halfWheel ? { left: out, top: up } : { left: EXPANDED_SIZE / 2 - out, top: EXPANDED_SIZE / 2 - up }
}
