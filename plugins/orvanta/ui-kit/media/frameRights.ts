/** What the page of a video service may do: play, also over the whole screen, but neither lead away nor ask for more. */
export const FRAME_RIGHTS = {
  sandbox: 'allow-scripts allow-same-origin allow-presentation',
  allow: 'autoplay; encrypted-media; fullscreen; picture-in-picture',
  referrerPolicy: 'strict-origin-when-cross-origin',
} as const
