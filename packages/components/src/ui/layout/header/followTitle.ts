import {followHeading} from './findHeading'

const appName = 'Zorvi'

/** Names the browser's tab by the page's heading, which may arrive later and change. */
export const followTitle = (page: HTMLElement) =>
  followHeading(page, heading => {
    const text = heading?.textContent.trim()
    const title = text ? `${text} · ${appName}` : appName
    if (document.title !== title) document.title = title
  })
