interface Video {
  service: 'youtube' | 'youku'
  /** The page that plays the video in a frame. */
  player: string
}

const SERVICES = [
  {
    service: 'youtube',
    host: /(^|\.)(youtube|youtube-nocookie)\.com$|^youtu\.be$/,
    // Its other pages, such as playlists, are no videos.
    id: /[?&]v=([\w-]+)|#youtu\.be\/([\w-]+)|\/(?:embed|v|shorts|live)\/(?!videoseries)([\w-]+)/,
    player: (id: string) => `https://www.youtube-nocookie.com/embed/${id}?enablejsapi=1&rel=0`,
  },
  {
    service: 'youku',
    host: /(^|\.)youku\.com$/,
    id: /\/(?:v_show\/id_|embed\/|player\.php\/sid\/)([\w=]+)/,
    player: (id: string) => `https://player.youku.com/embed/${id}`,
  },
] as const

/** The player for a linked video of a known service, whichever form of its address is given. */
export function findVideo(address = ''): Video | undefined {
  const base = 'https://nowhere.invalid'
  if (!URL.canParse(address, base)) return undefined
  const { hostname, pathname, search } = new URL(address, base)
  const service = SERVICES.find(({ host }) => host.test(hostname))
  const id = service?.id.exec(`${search}#${hostname}${pathname}`)?.slice(1).find(Boolean)
  return service && id ? { service: service.service, player: service.player(id) } : undefined
}
