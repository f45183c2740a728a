/**
 * The system's own windows above the app, as React Native opens them. An iPhone refuses one while
 * another of the same screen stands or still moves away, and React Native doesn't ask again
 * (RCTModalHostViewComponentView.mm, ensurePresentedOnlyIfNeeded). A window that is told to close while
 * another stands on it closes only that other one.
 */
import type {View} from './View.ts'

type Window = {
  isRefused?: boolean
  outer?: Window
  phase: 'closing' | 'open' | 'opening'
  view: View
}

/** How long an iPhone's window moves. */
const slide = 500

export const isWindow = ({name}: View) => name.includes('ModalHostView')

export const playWindows = (platform: string, send: (view: View, type: string) => void) => {
  const windows = new Map<number, Window>()
  /** What a person with an iPhone would miss. */
  const faults: string[] = []
  const titleOf = ({children, props}: View): string =>
    props.text ?? props.accessibilityLabel ?? children.map(titleOf).find(Boolean) ?? ''
  const timeOf = ({props}: View) => (props.animationType === 'none' ? 0 : slide)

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
      faults.push(`"${titleOf(window.view)}" stays: "${titleOf(inner.view)}" stood on it`)
    }
    window.phase = 'closing'
    setTimeout(() => {
      windows.delete(window.view.tag)
      send(window.view, 'topDismiss')
    }, timeOf(window.view))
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
      for (const child of view.children) visit(child, around)
    }
    for (const view of views) visit(view)
    for (const [tag, window] of windows) if (!found.has(tag)) close(window)
  }
  return {
    faults,
    /** A sheet of the system's own is refused like any window. */
    presentSheet: (title: string) => {
      const moving = [...windows.values()].find(
        ({isRefused, phase}) => !isRefused && (phase === 'closing' || phase === 'opening'),
      )
      if (platform !== 'ios' || !moving) return true
      faults.push(`${title} isn't shown: "${titleOf(moving.view)}" is ${moving.phase}`)
      return false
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
