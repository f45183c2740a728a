import {useContext, useEffect, useEffectEvent} from 'react'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'

/**
 * Adds a history entry for the same page, which the browser's back button removes instead of leaving the
 * page.
 */
const addHistoryEntry = () => {
  const {history} = globalThis
  if (!history.state?.isSpare) history.pushState({...history.state, isSpare: true}, '')
}

const goBackSilently = () =>
  new Promise<void>(resolve => {
    const {history} = globalThis
    if (!history?.state?.isSpare) return resolve()
    const finish = (event: PopStateEvent) => {
      event.stopImmediatePropagation()
      resolve()
    }
    globalThis.addEventListener('popstate', finish, {capture: true, once: true})
    history.back()
  })

let removal: Promise<void> | undefined
let activeHooks = 0

/** Removes the extra history entry. Wait for it before replacing the flow's screen with another one. */
export const removeExtraHistoryEntry = () => {
  removal ??= goBackSilently().finally(() => {
    removal = undefined
  })
  return removal
}

/**
 * While enabled, the browser's back button calls `onBack` instead of leaving the screen. Screens opened above
 * this one handle it first.
 */
export const useSystemBack = (isEnabled: boolean, onBack: () => void): void => {
  const isOn = useContext(ScreenInViewContext) && isEnabled
  const handleBack = useEffectEvent(onBack)
  useEffect(() => {
    if (!isOn || !globalThis.history) return undefined
    addHistoryEntry()
    activeHooks += 1
    const handlePopState = (event: PopStateEvent) => {
      event.stopImmediatePropagation()
      addHistoryEntry()
      handleBack()
    }
    // Capture: runs before the popstate handler of the navigation.
    globalThis.addEventListener('popstate', handlePopState, {capture: true})
    return () => {
      globalThis.removeEventListener('popstate', handlePopState, {capture: true})
      activeHooks -= 1
      // The next step may still need the entry.
      setTimeout(() => activeHooks === 0 && void removeExtraHistoryEntry())
    }
  }, [isOn])
}
