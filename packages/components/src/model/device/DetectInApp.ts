/** Tried in this order: a browser inside an app names its engine as well. */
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

/** What a user agent tells of the browser that sent it. */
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

  /** Some ways to sign in don't work in a browser that is part of another app. */
  get isInApp() {
    return /WebView|(iPhone|iPod|iPad)(?!.*Safari\/)|Android.*wv/i.test(this.ua)
  }
}
