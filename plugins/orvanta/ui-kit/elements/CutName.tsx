import clsx from 'clsx'
import { hasRightToLeft } from '#foundation/locale/readsFromRight.ts'

/** Characters of a user name that always stay, in about so much room. */
const SEEN_END = 7
const SEEN_WIDTH = '5.6ch'

/**
 * A person's name in one line. However short that is, the end of the user name stays, which tells namesakes apart. Where
 * that is an address, all at the school mostly share what follows the "@".
 */
export function CutName({ name, className }: { name: string; className?: string }) {
  const [, fullName, login] = /^(.*\S)\s+(\([^()]+\))$/s.exec(name) ?? []
  if (!login) {
    return (
      <bdi className={clsx('ov-cut', className)} title={name}>
        {name}
      </bdi>
    )
  }
  const [own = '', host] = login.split(/(?=@)/)
  // Numbers stand at the end of user names, so that a long one loses its beginning: a box cuts off what lies at its own end.
  const [direction, opposite] = hasRightToLeft(own) ? ['rtl', 'ltr'] : ['ltr', 'rtl']
  const room = own.length > SEEN_END ? { minWidth: SEEN_WIDTH } : { flexShrink: 0 }
  return (
    <span className={clsx('ov-cut-name', className)} title={name}>
      <bdi className="ov-cut">{fullName}</bdi>{' '}
      <span className="ov-cut-name__login" dir={opposite} style={room}>
        <bdi dir={direction}>{own}</bdi>
      </span>
      {host && (
        <bdi dir="ltr" className="ov-cut ov-cut-name__host">
          {host}
        </bdi>
      )}
    </span>
  )
}
