export interface PopupOptions {
  url?: string
  name?: string
  /** The features of the window. Given ones replace the defaults as a whole. */
  specs?: Record<string, string | number>
}

const SIZE = { width: 750, height: 500 }

/** A second browser window near the middle of the screen. Making one fails when the browser doesn't allow it. */
export class PopupWindow {
  readonly window: Window

  constructor(options?: PopupOptions) {
    const { url, name, specs } = PopupWindow.configure(options)
    const opened = window.open(url, name, specs)
    if (opened?.closed !== false) throw new Error(`Failed to pop up ${url}`)
    this.window = opened
  }

  static configure(options: PopupOptions = {}): { url: string; name: string; specs: string } {
    const { url, name, specs } = { ...PopupWindow.defaults, ...options }
    const features = Object.entries(specs).map(([feature, value]) => `${feature}=${value}`)
    return { url, name, specs: features.join(',') }
  }

  static get defaults(): Required<PopupOptions> {
    const { width, height } = window.screen
    return {
      url: 'about:blank',
      name: '_blank',
      specs: {
        toolbar: 'yes',
        location: 'no',
        directories: 'no',
        status: 'no',
        menubar: 'no',
        scrollbars: 'no',
        resizable: 'yes',
        copyhistory: 'no',
        ...SIZE,
        top: height > SIZE.height ? height / 2 - 210 : 0,
        left: width > SIZE.width ? width / 2 - 375 : 0,
      },
    }
  }
}
