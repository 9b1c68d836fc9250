import { Link } from '../../components/Link.tsx'
import { system } from '../../services/system.ts'

export interface PolicyLinkProps {
  page: 'terms-of-service' | 'privacy-policy' | 'cookie-policy'
  text: string
  /** The school's content site; until it is known the link leads nowhere. */
  cmsURL: string
}

/** A page that the teacher reads in their own browser before accepting it. */
export function PolicyLink({ page, text, cmsURL }: PolicyLinkProps) {
  const open = () => cmsURL && system.openExternal(`${cmsURL.replace(/\/+$/, '')}/${page}`)
  return <Link wrapperCls="mod-inline" text={text} action={open} />
}
