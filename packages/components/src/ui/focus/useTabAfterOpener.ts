import {type RefObject, useLayoutEffect} from 'react'
import type {HostInstance} from 'react-native'
import {findReachable, rememberOpener} from './trapFocus'

/**
 * Makes the Tab key reach these controls right after the row that showed them, regardless of their place in
 * the DOM. When they are removed, or a dialog that they opened closes, the row gets the focus back.
 */
export const useTabAfterOpener = (controls: RefObject<HostInstance | null>) => {
  useLayoutEffect(() => {
    const element: unknown = controls.current
    if (typeof HTMLElement === 'undefined' || !(element instanceof HTMLElement)) return undefined
    const opener = document.activeElement
    const row = opener?.closest<HTMLElement>('[tabindex="-1"]')
    if (!row || !(opener instanceof HTMLElement)) return undefined

    rememberOpener(element, opener)
    const handleKey = (event: KeyboardEvent) => {
      const lastOfRow = findReachable(row).at(-1)
      const first = findReachable(element)[0]
      const [from, to] = event.shiftKey ? [first, lastOfRow] : [lastOfRow, first]
      if (event.key !== 'Tab' || !to || document.activeElement !== from) return
      event.preventDefault()
      to.focus()
    }
    window.addEventListener('keydown', handleKey, true)
    return () => {
      window.removeEventListener('keydown', handleKey, true)
      if (element.contains(document.activeElement)) opener.focus({preventScroll: true})
    }
  }, [controls])
}
