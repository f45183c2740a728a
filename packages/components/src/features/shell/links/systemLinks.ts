/** Browsers open pages by their URL, so copied links aren't needed. */
export const hasCopiedLink = async (): Promise<boolean> => false
export const readCopiedText = async (): Promise<string> => ''

/** Web pages aren't installed. */
export const readInstallLink = async (): Promise<string> => ''

/** The link that launched the app. */
export const readLaunchLink = async (_linkOfWindow?: string): Promise<string | null> => {
  const {pathname, search} = globalThis.location
  return pathname === '/' ? null : pathname + search
}

/** The page that linked here; only browsers report it. */
export const readReferer = (): string | undefined => globalThis.document?.referrer

/** Browsers open external links as new pages. */
export const onSystemLink =
  (_listener: (link: string) => void): (() => void) =>
  () =>
    undefined
