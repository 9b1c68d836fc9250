export interface SwitchOptions {
  profile: string
  locale: string
  platform: NodeJS.Platform
  arch: string
  /** Without a display no window can be seen, yet pages run. */
  headless: boolean
  asRoot: boolean
  /** Opens a loopback port, so that scenarios can attach to the windows. */
  openPort: boolean
  /** What this browser alone may do. */
  more?: string[]
}

/** The switches with which every start of the browser joins the shell's own instance. */
export function browserSwitches(options: SwitchOptions): string[] {
  const { profile, locale, platform, arch, headless, asRoot, openPort, more = [] } = options
  return [
    `--user-data-dir=${profile}`,
    `--lang=${locale}`,
    '--remote-debugging-pipe',
    // A scenario's machine may have no microphone.
    ...(openPort ? ['--remote-debugging-port=0', '--use-fake-device-for-media-stream'] : []),
    // Lessons keep addresses of files on this computer, which the local pages show and read.
    '--allow-file-access-from-files',
    ...onTheirOwn,
    ...quiet,
    // Under this name the desktop's bars group the windows, and find their icon.
    ...(platform === 'linux' && !headless ? ['--ozone-platform=x11', '--class=Orvanta'] : []),
    ...(platform === 'linux' || (platform === 'win32' && arch === 'ia32') ? ['--disable-gpu'] : []),
    ...(headless ? ['--headless=new'] : []),
    // As root the browser's sandbox can't start. The second switch spares the warning bar in every window.
    ...(asRoot ? ['--no-sandbox', '--test-type'] : []),
    ...more,
  ]
}

/** Pages go on while they are covered or hidden: a class session runs behind the lesson. */
const onTheirOwn = [
  '--disable-renderer-backgrounding',
  '--disable-backgrounding-occluded-windows',
  '--disable-background-timer-throttling',
]

const nowhere = 'http://127.0.0.1:9/'

/** No questions, bubbles and look-ups of the browser's own. */
const quiet = [
  '--no-first-run',
  // Here the browser keeps no passwords, yet it would ask for the key ring's at every start.
  '--password-store=basic',
  '--no-default-browser-check',
  '--no-pings',
  '--disable-sync',
  '--disable-default-apps',
  '--disable-background-networking',
  '--disable-component-update',
  '--disable-domain-reliability',
  '--disable-client-side-phishing-detection',
  '--disable-session-crashed-bubble',
  '--hide-crash-restore-bubble',
  '--disable-features=OptimizationHints,MediaRouter,InterestFeedContentSuggestions,NetworkTimeServiceQuerying',
  // The browser's own account and its components are asked for at every start, whatever is switched off above. Nobody
  // answers there; pages reach their sites as ever. The shorter `--gaia-url` would bring a warning bar into every window.
  `--gaia-config-contents=${JSON.stringify({ urls: { gaia_url: { url: nowhere } } })}`,
  `--component-updater=url-source=${nowhere}`,
]

/** Settings of a new profile that no switch gives. */
export const firstPreferences = {
  // The system draws the frames, so that the window dressing can take them away.
  browser: { custom_chrome_frame: false },
  credentials_enable_service: false,
  // Paper for students shouldn't carry addresses of files on this computer.
  printing: { print_header_footer: false },
  // A wrong certificate is refused for good: its warning offers no way on to the site.
  ssl: { error_override_allowed: false },
  profile: { password_manager_enabled: false },
  // Its bubble would cover the pages of a user whose language isn't the browser's.
  translate: { enabled: false },
}
