/*
 * Asks the server for a program's download links, one address per program; callers handle waiting
 * and failure.
 */
import { RestClient } from '#foundation/rest/RestClient.ts'
import type { DownloadLinks } from '#tenant-server/contract/marketplace.ts'

export const DownloadLinkService = {
  getDesktopLinks: () => RestClient.get<DownloadLinks>({ url: '/properties/download/url/desktop' }),
  getPowerPointLinks: () => RestClient.get<DownloadLinks>({ url: '/properties/download/url/powerpoint' }),
}
