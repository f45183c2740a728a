import {findHeading} from './findHeading'

const appName = 'Zorvi'

const titleOf = (page: HTMLElement) => {
  const heading = findHeading(page)?.textContent.trim()
  return heading ? `${heading} · ${appName}` : appName
}

/** Names the browser's tab by the page's heading, which may arrive later and change. */
export const followTitle = (page: HTMLElement) => {
  const update = () => {
    const title = titleOf(page)
    if (document.title !== title) document.title = title
  }
  update()
  const observer = new MutationObserver(update)
  observer.observe(page, {characterData: true, childList: true, subtree: true})
  return () => observer.disconnect()
}
