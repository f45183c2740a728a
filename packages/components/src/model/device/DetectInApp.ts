/** The first match wins: browsers inside apps also name their engine. */
const browsers: [string, RegExp][] = [
  ['instagram', /\bInstagram/i],
  ['chrome', /\bCrMo\b|CriOS|Android.*Chrome\/[.\d]* /],
  ['facebook', /\bFB\w+\//],
  ['firefox', /fennec|firefox.*maemo|(Mobile|Tablet).*Firefox|Firefox.*Mobile|FxiOS/],
  ['ie', /IEMobile|MSIEMobile/],
  ['line', /\bLine\//i],
  ['messenger', /\bFB\w+\/(Messenger|MESSENGER)/],
  ['miui', /\bMiuiBrowser\//i],
  ['puffin', /\bPuffin/i],
  ['safari', /Version.*Mobile.*Safari|Safari.*Mobile|MobileSafari/],
  ['twitter', /\bTwitter/i],
  ['wechat', /\bMicroMessenger\//i],
]

/** Detects the browser from its user agent. */
export class DetectInApp {
  readonly ua: string

  constructor(ua: string) {
    this.ua = ua
  }

  get browser() {
    return browsers.find(([, pattern]) => pattern.test(this.ua))?.[0] ?? 'other'
  }

  get isMobile() {
    return /iPad|iPhone|Android|Mobile/i.test(this.ua)
  }

  get isDesktop() {
    return !this.isMobile
  }

  /** Whether the page is open inside another app, where some sign-in methods don't work. */
  get isInApp() {
    return /WebView|(iPhone|iPod|iPad)(?!.*Safari\/)|Android.*wv/i.test(this.ua)
  }
}
