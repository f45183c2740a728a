/**
 * The app's page in the Play Store. The store passes `link` to the newly installed app as its
 * install referrer.
 */
export const playStorePage = (packageName: string, link = '') => {
  const page = `https://play.google.com/store/apps/details?id=${packageName}`
  const referrer = `link=${encodeURIComponent(link)}`
  return link ? `${page}&referrer=${encodeURIComponent(referrer)}` : page
}

/** Reads the link back from the install referrer. */
export const linkOfReferrer = (referrer: string) => new URLSearchParams(referrer).get('link') ?? ''
