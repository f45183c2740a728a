import {useContext, useEffect, useEffectEvent} from 'react'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'

/** An entry of the same page, which the back button takes away in place of the page. */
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

/** Takes the spare entry away; wait for it before another screen takes the place of the flow's own. */
export const leaveSpareEntry = () => {
  leaving ??= leave().finally(() => {
    leaving = undefined
  })
  return leaving
}

/**
 * While on, the browser's back button does this instead of leaving the screen. A screen that lies over this
 * one goes first.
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
    // Before the address bar's own listener hears of it.
    globalThis.addEventListener('popstate', stay, {capture: true})
    return () => {
      globalThis.removeEventListener('popstate', stay, {capture: true})
      holders -= 1
      // Unless the next step needs it.
      setTimeout(() => holders === 0 && void leaveSpareEntry())
    }
  }, [isOn])
}
