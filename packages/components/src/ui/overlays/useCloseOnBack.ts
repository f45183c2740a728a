import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'
import {useHardwareBack} from './useHardwareBack'

/** What lies over the page in a browser, the newest last. */
const covers: {canClose: () => boolean; close: () => void}[] = []

const listeners = new Set<() => void>()

/** Calls whenever something opens over the page. */
export const onCover = (listener: () => void): (() => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/** What the browser's back button does before it leads to another page, if there is anything to close. */
export const findNewestCover = (): (() => void) | undefined => {
  const cover = covers.at(-1)
  return cover?.canClose() ? () => covers.includes(cover) && cover.close() : undefined
}

/**
 * While open, the back button of a phone or a browser closes this, and nothing behind hears of it. What
 * can't be closed holds a phone's button back, but keeps nobody on a page.
 */
export const useCloseOnBack = (isOpen: boolean, onClose: (() => void) | undefined) => {
  useHardwareBack(isOpen, () => onClose?.())
  const canClose = useEffectEvent(() => onClose !== undefined)
  const close = useEffectEvent(() => onClose?.())
  useEffect(() => {
    if (!isOpen || Platform.OS !== 'web') return undefined
    const cover = {canClose: () => canClose(), close: () => close()}
    covers.push(cover)
    listeners.forEach(tell => tell())
    return () => void covers.splice(covers.indexOf(cover), 1)
  }, [isOpen])
}
