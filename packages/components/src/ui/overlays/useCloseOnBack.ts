import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'
import {useHardwareBack} from './useHardwareBack'

/** Open overlays in a browser, newest last. */
const openOverlays: {canClose: () => boolean; close: () => void}[] = []

const listeners = new Set<() => void>()

/** Subscribes to overlays being opened. */
export const onOverlayOpen = (listener: () => void): (() => void) => {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}

/**
 * Returns the function that closes the top overlay, for the browser's back button; undefined if there is none
 * to close.
 */
export const findTopOverlay = (): (() => void) | undefined => {
  const entry = openOverlays.at(-1)
  return entry?.canClose() ? () => openOverlays.includes(entry) && entry.close() : undefined
}

/**
 * While open, the device's or the browser's back button calls `onClose`, and no overlay behind handles it.
 * Without `onClose`, Android's back button does nothing, while the browser's leaves the page.
 */
export const useCloseOnBack = (isOpen: boolean, onClose: (() => void) | undefined) => {
  useHardwareBack(isOpen, () => onClose?.())
  const canClose = useEffectEvent(() => onClose !== undefined)
  const close = useEffectEvent(() => onClose?.())
  useEffect(() => {
    if (!isOpen || Platform.OS !== 'web') return undefined
    const entry = {canClose: () => canClose(), close: () => close()}
    openOverlays.push(entry)
    listeners.forEach(listener => listener())
    return () => void openOverlays.splice(openOverlays.indexOf(entry), 1)
  }, [isOpen])
}
