import { host } from '../../host.ts'

host.send('startup-finish')
