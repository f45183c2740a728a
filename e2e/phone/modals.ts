/**
 * Simulates React Native's modals. iOS doesn't open a modal while another one of the same screen is open or
 * closing, and React Native doesn't retry (RCTModalHostViewComponentView.mm, ensurePresentedOnlyIfNeeded).
 * Closing a modal that has another one above it only closes the upper one. The same applies to system windows,
 * such as the photo picker.
 *
 * Android closes a modal while its screen is covered, and opens it again afterwards (ReactModalHostView.kt,
 * onDetachedFromWindow), or above the other screen as soon as one of its properties changes
 * (ReactModalHostManager.kt, onAfterUpdateTransaction).
 */
import type {View} from './View.ts'

/** A window of the system, such as the photo picker. */
type SystemWindow = {phase: 'closing' | 'open'; title: string}

type Window = {
  isRefused?: boolean
  outer?: Window
  phase: 'closing' | 'open' | 'opening'
  view: View
}

/** Duration of a modal's animation on iOS, in ms. */
const animationDuration = 500

export const isWindow = ({name}: View) => name.includes('ModalHostView')

/** The children that aren't covered by another screen: in a stack of screens, only the top one. */
export const uncoveredChildren = ({children, name}: View) => {
  if (name !== 'RNSScreenStack') return children.filter(({props}) => props.activityState !== 0)
  const last = children.findLastIndex(({props}) => !/transparent/i.test(props.stackPresentation))
  return children.slice(Math.max(0, last))
}

export const simulateModals = (platform: string, send: (view: View, type: string) => void) => {
  const windows = new Map<number, Window>()
  /** The last properties of each modal, including covered ones. */
  const properties = new Map<number, string>()
  /** Modals that wouldn't open or close on iOS, or would cover another screen on Android. */
  const faults: string[] = []
  let systemWindow: SystemWindow | undefined
  const titleOf = ({children, props}: View): string =>
    props.text ?? props.accessibilityLabel ?? children.map(titleOf).find(Boolean) ?? ''
  const timeOf = ({props}: View) => (props.animationType === 'none' ? 0 : animationDuration)

  const open = (view: View, outer?: Window) => {
    const window: Window = {outer, phase: 'opening', view}
    const other = [...windows.values()].find(one => one.outer === outer && !one.isRefused)
    windows.set(view.tag, window)
    if (platform === 'ios' && (other || outer?.phase === 'closing')) {
      window.isRefused = true
      faults.push(
        `"${titleOf(view)}" isn't shown: "${titleOf((other ?? outer!).view)}" is ${(other ?? outer!).phase}`,
      )
      return
    }
    if (platform === 'ios' && systemWindow) {
      window.isRefused = true
      faults.push(`"${titleOf(view)}" isn't shown: ${systemWindow.title} is ${systemWindow.phase}`)
      return
    }
    setTimeout(
      () => {
        if (window.phase !== 'opening') return
        window.phase = 'open'
        send(view, 'topShow')
      },
      platform === 'ios' ? timeOf(view) : 0,
    )
  }
  const close = (window: Window) => {
    if (window.phase === 'closing') return
    if (platform !== 'ios' || window.isRefused) {
      windows.delete(window.view.tag)
      if (platform === 'ios') setTimeout(() => send(window.view, 'topDismiss'))
      return
    }
    const inner = [...windows.values()].find(one => one.outer === window && !one.isRefused)
    if (inner) {
      faults.push(`"${titleOf(window.view)}" stays open: "${titleOf(inner.view)}" was above it`)
    }
    if (systemWindow) {
      faults.push(`"${titleOf(window.view)}" stays open: ${systemWindow.title} was above it`)
    }
    window.phase = 'closing'
    setTimeout(() => {
      windows.delete(window.view.tag)
      send(window.view, 'topDismiss')
    }, timeOf(window.view))
  }

  const findReopened = (view: View, uncovered: Set<number>) => {
    if (isWindow(view)) {
      const now = JSON.stringify(view.props)
      const hasChanged = (properties.get(view.tag) ?? now) !== now
      if (hasChanged && !uncovered.has(view.tag)) {
        faults.push(`"${titleOf(view)}" covers another screen: its properties have changed`)
      }
      properties.set(view.tag, now)
    }
    for (const child of view.children) findReopened(child, uncovered)
  }

  const update = (views: View[]) => {
    const found = new Set<number>()
    const visit = (view: View, outer?: Window) => {
      let around = outer
      if (isWindow(view)) {
        found.add(view.tag)
        const known = windows.get(view.tag)
        const isWanted = view.props.visible !== false
        if (known) known.view = view
        if (isWanted && known?.phase === 'closing' && !known.isRefused) {
          known.isRefused = true
          faults.push(`"${titleOf(view)}" isn't shown again: it was still closing`)
        }
        if (isWanted && !known) open(view, outer)
        if (!isWanted && known) close(known)
        around = windows.get(view.tag) ?? outer
      }
      const children = platform === 'android' ? uncoveredChildren(view) : view.children
      for (const child of children) visit(child, around)
    }
    for (const view of views) visit(view)
    for (const [tag, window] of windows) if (!found.has(tag)) close(window)
    if (platform === 'android') views.forEach(view => findReopened(view, found))
  }
  return {
    faults,
    /**
     * Opens a system window, unless a modal is opening or closing. The returned function closes it, with an
     * animation if the system reports the result before that.
     */
    openSystemWindow: (title: string) => {
      if (platform !== 'ios') return () => undefined
      const moving = [...windows.values()].find(
        ({isRefused, phase}) => !isRefused && (phase === 'closing' || phase === 'opening'),
      )
      if (moving) {
        faults.push(`${title} isn't shown: "${titleOf(moving.view)}" is ${moving.phase}`)
        return undefined
      }
      const opened: SystemWindow = {phase: 'open', title}
      systemWindow = opened
      return (isAnimated: boolean) => {
        opened.phase = 'closing'
        const remove = () => {
          if (systemWindow === opened) systemWindow = undefined
        }
        if (isAnimated) setTimeout(remove, animationDuration)
        else remove()
      }
    },
    shows: (view: View) => {
      const window = windows.get(view.tag)
      return Boolean(window && !window.isRefused && window.phase !== 'closing')
    },
    top: () =>
      [...windows.values()].findLast(({isRefused, phase}) => !isRefused && phase !== 'closing')
        ?.view,
    update,
  }
}
