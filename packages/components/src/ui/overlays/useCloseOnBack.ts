import {useEffect, useEffectEvent} from 'react'
import {Platform} from 'react-native'
import {createListeners} from '@/model/store/createListeners'
import {useHardwareBack} from './useHardwareBack'

/** Open overlays in a browser, newest last. */
const openOverlays: {canClose: () => boolean; close: () => void}[] = []

const listeners = createListeners()

/** Subscribes to overlays being opened. */
export const onOverlayOpen = listeners.subscribe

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
    listeners.notify()
    return () => void openOverlays.splice(openOverlays.indexOf(entry), 1)
  }, [isOpen])
}
