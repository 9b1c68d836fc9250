import { inject } from 'vitest'
import { moveIn } from '../../scripts/ordinary-account.mjs'

declare module 'vitest' {
  interface ProvidedContext {
    /** Missing where the tests don't run as root, or no such account can play stories. */
    ordinaryAccount: { uid: number; gid: number; home: string } | undefined
  }
}

// Each file of the desktop's stories has a process of its own. This comes before the host, which asks who runs it.
const account = inject('ordinaryAccount')
if (account && process.getuid!() === 0) {
  moveIn(account.home, process.env)
  process.setgroups!([])
  process.setgid!(account.gid)
  process.setuid!(account.uid)
}
