/*
 * Builds the addresses for sharing the current page and opens them in a small window. The link
 * builders take the page's address already encoded from getPageUrl, so their results go to
 * openSocialWindow as they are.
 */
import { LOCAL_DEVELOPMENT_URL, REACHABLE_DEVELOPMENT_URL, SHARE_HOSTS } from '#foundation/rest/deployment.ts'
import { postForEnvelope } from '#foundation/rest/post.ts'

/** Shares the page in social networks by their plain addresses: none of their scripts is loaded. */
export const SocialShare = {
  getPageUrl(encode = false): string {
    const isLocal = import.meta.env.DEV && LOCAL_DEVELOPMENT_URL
    const address = isLocal ? location.href.replace(LOCAL_DEVELOPMENT_URL, REACHABLE_DEVELOPMENT_URL) : location.href
    return encode ? encodeComplete(address) : address
  },

  getFacebookAppId: () =>
    postForEnvelope<{ providerKey: string | null }>('/login/oauth/key', { oauthProvider: 'facebook' }),

  openSocialWindow({ encodedURI, socialName }: { encodedURI: string; socialName: string }): void {
    const opened = window.open(encodedURI, socialName, 'width=600,height=400')
    // Cuts the new window's hold on this page; a blocked popup gives null and is passed over.
    if (opened) opened.opener = null
  },

  handleTwitterLink: (text: string): string =>
    `${SHARE_HOSTS.twitter}/intent/tweet?url=${SocialShare.getPageUrl(true)}&text=${encodeComplete(text)}`,

  handleFacebookLink(text: string, appId: string): string {
    const page = SocialShare.getPageUrl(true)
    const query = `app_id=${encodeComplete(appId)}&description=${encodeComplete(text)}&display=popup`
    return `${SHARE_HOSTS.facebook}/dialog/feed?${query}&caption=${page}&link=${page}`
  },

  encodeComplete,
}

function encodeComplete(text: string): string {
  // encodeURIComponent leaves these five signs alone, so they are replaced by their codes: an
  // asterisk becomes %2A and an apostrophe %27.
  return encodeURIComponent(text).replace(/[!'()*]/g, (sign) => `%${sign.charCodeAt(0).toString(16).toUpperCase()}`)
}
