import { useEffect } from 'react'
import { Spinner } from '#ui-kit/elements/lists/Spinner.tsx'
import { gotoOrvanta } from './gotoOrvanta.ts'

/** For whoever has signed in elsewhere: on to the page that they were going to. */
export default function ReferrerPage() {
  useEffect(() => gotoOrvanta(), [])
  return <Spinner isFullHeight />
}
