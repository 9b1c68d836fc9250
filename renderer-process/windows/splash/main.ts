import type { HostPort } from '#host/wire.ts'

/** The page only shows what stands here. Without a connection to main it is there sooner. */
declare const desktopHostPort: HostPort

const { releaseTag, version } = desktopHostPort.info
document.getElementById('version')!.textContent = `v.${releaseTag || version}`
