import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'
import {useHardwareBack} from './useHardwareBack'

/** What lies over the page in a browser, the newest last. Each answers whether it lets itself be closed. */
const covers: (() => boolean)[] = []

const listeners = new Set<() => void>()

/** Calls whenever something opens over the page. */
export const onCover = (listener: () => void): (() => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** For the browser's back button, before it leads to another page. Answers whether it had enough to do. */
export const closeNewestCover = (): boolean => covers.at(-1)?.() ?? false

/**
 * While open, the back button of a phone or a browser closes this, and nothing behind hears of it. What
 * can't be closed holds a phone's button back, but keeps nobody on a page.
 */
export const useCloseOnBack = (isOpen: boolean, onClose: (() => void) | undefined) => {
  useHardwareBack(isOpen, () => onClose?.())
  const close = useEffectEvent(() => {
    onClose?.()
    return onClose !== undefined
  })
  useEffect(() => {
    if (!isOpen || Platform.OS !== 'web') return undefined
    const cover = () => close()
    covers.push(cover)
    listeners.forEach(tell => tell())
    return () => void covers.splice(covers.indexOf(cover), 1)
  }, [isOpen])
}
