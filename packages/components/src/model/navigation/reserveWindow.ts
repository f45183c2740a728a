import {t} from '@/translations/translate'

/** A turning ring, so that an empty window isn't taken for a broken one. */
const showWaiting = ({document: {body, documentElement}}: Window) => {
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
 * A window outside the app for an address that is still being asked for. Browsers let a page open one
 * only for a few seconds after a press, so it opens at once and waits.
 */
export const reserveWindow = (): {close: () => void; show: (address: string) => void} => {
  const page = window.open('about:blank', '_blank')
  if (page) showWaiting(page)
  return {
    close: () => page?.close(),
    show: address => {
      if (!page) {
        window.open(address, '_blank', 'noopener')
        return
      }
      // What is shown there has no business in the app.
      page.opener = null
      page.location.replace(address)
    },
  }
}
