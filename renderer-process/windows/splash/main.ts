import { host } from '../../host.ts'

const { releaseTag, version } = host.info
document.getElementById('version')!.textContent = `v.${releaseTag || version}`
