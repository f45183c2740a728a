import {useContext, useEffect, useEffectEvent} from 'react'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'

/**
 * Adds a history entry for the same page, which the browser's back button removes instead of leaving the
 * page.
 */
const addEntry = () => {
  const {history} = globalThis
  if (!history.state?.isSpare) history.pushState({...history.state, isSpare: true}, '')
}

const leave = () =>
  new Promise<void>(resolve => {
    const {history} = globalThis
    if (!history?.state?.isSpare) return resolve()
    const end = (event: PopStateEvent) => {
      event.stopImmediatePropagation()
      resolve()
    }
    globalThis.addEventListener('popstate', end, {capture: true, once: true})
    history.back()
  })

let leaving: Promise<void> | undefined
let holders = 0

/** Removes the extra history entry. Wait for it before replacing the flow's screen with another one. */
export const removeExtraHistoryEntry = () => {
  leaving ??= leave().finally(() => {
    leaving = undefined
  })
  return leaving
}

/**
 * While enabled, the browser's back button calls `onBack` instead of leaving the screen. Screens opened above
 * this one handle it first.
 */
export const useSystemBack = (isWanted: boolean, onBack: () => void): void => {
  const isOn = useContext(ScreenInViewContext) && isWanted
  const handleBack = useEffectEvent(onBack)
  useEffect(() => {
    if (!isOn || !globalThis.history) return undefined
    addEntry()
    holders += 1
    const stay = (event: PopStateEvent) => {
      event.stopImmediatePropagation()
      addEntry()
      handleBack()
    }
    // Capture: runs before the popstate handler of the navigation.
    globalThis.addEventListener('popstate', stay, {capture: true})
    return () => {
      globalThis.removeEventListener('popstate', stay, {capture: true})
      holders -= 1
      // The next step may still need the entry.
      setTimeout(() => holders === 0 && void removeExtraHistoryEntry())
    }
  }, [isOn])
}
