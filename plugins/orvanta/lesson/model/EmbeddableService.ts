import { RestClient } from '#foundation/rest/RestClient.ts'

/** Succeeds when the page at an outside address lets itself be shown in a frame, and fails otherwise. */
export function isEmbeddable(url: string): Promise<unknown> {
  return RestClient.get({ url: '/request/url/header/embeddable', data: { url } })
}

export const EmbeddableService = { isEmbeddable }
