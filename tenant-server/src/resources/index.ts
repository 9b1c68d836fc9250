import type { Resource } from '../http/resource.ts'
import { accounts } from './accounts/accounts.ts'
import { requests } from './requests/requests.ts'

/** Everything that the server answers under its REST root. */
export const resources: readonly Resource[] = [accounts, requests]
