import './views.css'
import { type ReactNode, useState } from 'react'

/** A still picture of content; without one, or when it can't be loaded, the children. */
export function StillPicture({ address, children }: { address?: string; children: ReactNode }) {
  const [failed, setFailed] = useState<string>()
  if (!address || failed === address) return children
  const handleError = () => setFailed(address)
  return (
    <img className="ov-still-picture" src={address} alt="" decoding="async" draggable={false} onError={handleError} />
  )
}
