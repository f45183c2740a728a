import {observeHeading} from './findHeading'

const appName = 'Zorvi'

/** Sets the document title to the page's heading, including later changes. */
export const syncDocumentTitle = (page: HTMLElement) =>
  observeHeading(page, heading => {
    const text = heading?.textContent.trim()
    const title = text ? `${text} · ${appName}` : appName
    if (document.title !== title) document.title = title
  })
