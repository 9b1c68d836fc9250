import { observer } from 'mobx-react-lite'
import { type CSSProperties, createContext, type ReactNode, useContext, useRef, useState } from 'react'
import { lang } from '#foundation/locale/lang.ts'
import { shownWork } from '#foundation/utils/ShownWork.ts'
import { Button } from '#ui-kit/elements/buttons/Button.tsx'
import { isDrawn } from '../../media/drawPicturesInTurn.ts'
import { MissingContent } from './MediaPlaceholder.tsx'

/** Of what stands in place of a text or a question. */
export const TEXT_ROOM = { width: 240, maxWidth: '100%', height: 160 }

interface AfterStandstillProps {
  /** Of what is drawn. Without one it is always drawn. */
  id?: string
  /** Of what stands in its place, where that has no size of its own. */
  size?: CSSProperties
  /** Whether that has come of which its elements don't tell. */
  hasCome?: () => boolean
  /** Stands in its place where no button may, as in a row that is pressed itself. */
  note?: ReactNode
  children: ReactNode
}

/** What lies in something that is watched as a whole isn't watched by itself, but waits where it has stopped a page elsewhere. */
const IsWatched = createContext(false)

/**
 * Draws what others have made, where anything may lie, such as a picture that takes a browser for ever. If the last page stood
 * still at it until it was stopped, it waits for a press, so that all around it can be used: the same address leads here again.
 */
export function AfterStandstill({ id, children, ...props }: AfterStandstillProps) {
  if (!id) return children
  return (
    <Place key={id} id={id} {...props}>
      {children}
    </Place>
  )
}

type WatchedProps = AfterStandstillProps & { id: string }

const Place = observer(function Place({ id, size, hasCome, note, children }: WatchedProps) {
  const isWatched = useContext(IsWatched)
  const [hasStopped] = useState(() => shownWork().hasStopped(id))
  if (!hasStopped && isWatched) return children
  if (!hasStopped || shownWork().isWanted(id)) {
    return (
      <IsWatched value>
        <Watched {...{ id, hasCome, children }} />
      </IsWatched>
    )
  }
  if (note) return note
  const place = (
    <MissingContent>
      <Button buttonType={2} text={lang.core.loadFailure.retry} action={() => shownWork().want(id)} />
    </MissingContent>
  )
  return size ? <div style={size}>{place}</div> : place
})

function Watched({ id, hasCome = () => true, children }: WatchedProps) {
  const end = useRef<HTMLSpanElement>(null)
  useState(() => shownWork().begin(id, () => isComplete(end.current?.parentElement) && hasCome()))
  return (
    <>
      {children}
      <span ref={end} hidden />
    </>
  )
}

/** Also when it has gone meanwhile. */
function isComplete(place?: Element | null): boolean {
  if (!place) return true
  const pictures = [...place.querySelectorAll('img')]
  return !place.querySelector('[data-unfinished]') && pictures.every(isDrawn)
}
