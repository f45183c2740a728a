/**
 * The app's page in Android's store. A link given along waits there, and the app that is installed from
 * that page finds it at its first start.
 */
export const playStorePage = (packageName: string, link = '') => {
  const page = `https://play.google.com/store/apps/details?id=${packageName}`
  const referrer = `link=${encodeURIComponent(link)}`
  return link ? `${page}&referrer=${encodeURIComponent(referrer)}` : page
}

/** The link that `playStorePage` was given, as the store hands it on. */
export const linkOfReferrer = (referrer: string) => new URLSearchParams(referrer).get('link') ?? ''
