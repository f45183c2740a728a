/** A page opens by its address; what was copied before says nothing. */
export const hasCopiedLink = async (): Promise<boolean> => false
export const readCopiedText = async (): Promise<string> => ''

/** A page is opened, never installed. */
export const readInstallLink = async (): Promise<string> => ''

/** The link that launched the app. */
export const readLaunchLink = async (_linkOfWindow?: string): Promise<string | null> => {
  const {pathname, search} = globalThis.location
  return pathname === '/' ? null : pathname + search
}

/** Where a visitor comes from; a phone doesn't know. */
export const readReferer = (): string | undefined => globalThis.document?.referrer

/** A browser has no links from outside once the page is open. */
export const onSystemLink =
  (_listener: (link: string) => void): (() => void) =>
  () =>
    undefined
