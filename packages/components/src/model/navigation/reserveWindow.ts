import {t} from '@/translations/translate'

/** Shows a spinner, so that the empty window doesn't look broken. */
const showSpinner = ({document: {body, documentElement}}: Window) => {
  documentElement.style.colorScheme = 'light dark'
  const ring = body.ownerDocument.createElement('div')
  ring.role = 'progressbar'
  ring.ariaLabel = t('shared:loading')
  Object.assign(ring.style, {
    border: '3px solid #80808040',
    borderRadius: '50%',
    borderTopColor: '#808080',
    height: '32px',
    margin: '40vh auto 0',
    width: '32px',
  })
  body.append(ring)
  ring.animate([{rotate: '0deg'}, {rotate: '360deg'}], {duration: 750, iterations: Infinity})
}

/**
 * Opens a browser window for a URL that is still being fetched. Browsers allow `window.open` only
 * within a few seconds after a press, so the window opens at once and shows a spinner.
 */
export const reserveWindow = (): {close: () => void; show: (address: string) => void} => {
  const page = window.open('about:blank', '_blank')
  if (page) showSpinner(page)
  return {
    close: () => page?.close(),
    show: address => {
      if (!page) {
        window.open(address, '_blank', 'noopener')
        return
      }
      // The external page must not get access to the app's window.
      page.opener = null
      page.location.replace(address)
    },
  }
}
