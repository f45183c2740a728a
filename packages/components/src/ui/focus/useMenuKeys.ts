import {type RefObject, useEffect} from 'react'
import {type HostInstance, Platform} from 'react-native'

/** Letters typed within this many ms belong to one search. */
const typingTimeout = 700

const labelOf = (button: HTMLElement) =>
  button.textContent.replace(/^\P{L}+/u, '').toLocaleLowerCase()

const readKey = (event: KeyboardEvent, buttons: HTMLElement[], typed: string) => {
  const current = buttons.findIndex(button => button === document.activeElement)
  switch (event.key) {
    case 'ArrowDown':
      return Math.min(current + 1, buttons.length - 1)
    case 'ArrowUp':
      return Math.max(current - 1, 0)
    case 'End':
      return buttons.length - 1
    case 'Home':
      return 0
    default:
      return typed ? buttons.findIndex(button => labelOf(button).startsWith(typed)) : -1
  }
}

/**
 * Keyboard navigation for an open menu in a browser: arrow keys, Home, End, and typing the start of a label.
 */
export const useMenuKeys = (menu: RefObject<HostInstance | null>, isOpen: boolean) => {
  useEffect(() => {
    if (!isOpen || Platform.OS !== 'web') return undefined
    let typed = ''
    let lastTypedAt = 0
    const handleKey = (event: KeyboardEvent) => {
      const {altKey, ctrlKey, key, metaKey, target, timeStamp} = event
      const element: unknown = menu.current
      const isForMenu =
        element instanceof HTMLElement &&
        target instanceof HTMLElement &&
        element.closest('[aria-modal]')?.contains(target) &&
        !target.matches('input, textarea')
      if (!isForMenu || altKey || ctrlKey || metaKey) return
      if (timeStamp - lastTypedAt > typingTimeout) typed = ''
      const isLetter = key.length === 1 && (key !== ' ' || typed !== '')
      if (isLetter) {
        typed += key.toLocaleLowerCase()
        lastTypedAt = timeStamp
      }
      const buttons = [...element.querySelectorAll<HTMLElement>('button:not([disabled])')]
      const next = readKey(event, buttons, isLetter ? typed : '')
      if (next < 0) return
      // Space would press the focused button.
      event.preventDefault()
      event.stopPropagation()
      buttons[next]?.focus()
    }
    window.addEventListener('keydown', handleKey, true)
    return () => window.removeEventListener('keydown', handleKey, true)
  }, [isOpen, menu])
}
