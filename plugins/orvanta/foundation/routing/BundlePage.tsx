/*
 * Passes its props on to Bundle, with the loading screen meanwhile.
 */
import { Bundle, type BundleProps } from './Bundle.tsx'

/** Hosts a newer page. */
export function BundlePage<Loaded>(props: Pick<BundleProps<Loaded>, 'load' | 'props' | 'onLoad'>) {
  return <Bundle {...props} preloader />
}
