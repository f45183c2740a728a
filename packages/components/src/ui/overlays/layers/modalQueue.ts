import {waitForSystemWindows} from '@/model/device/systemWindows'

type Phase = 'closing' | 'hidden' | 'open' | 'opening'

export type QueuedModal = {
  isVisible: () => boolean
  /** Called when the component that renders the modal unmounts. */
  unmount: () => void
  handleDismissed: () => void
  handleShown: () => void
  handleSwiped: () => void
  readonly parent: QueuedModal | undefined
  readonly phase: Phase
  setVisible: (isVisible: boolean) => void
}

type Entry = {
  /** iOS has reported nothing: the modal's screen is covered by another one. */
  isCovered: boolean
  isSwiped: boolean
  isVisible: boolean
  setPhase: (phase: Phase) => void
  modal: QueuedModal
}

/** In ms; longer than any opening or closing animation. */
export const overlayTimeout = 1000

/** Modals that are visible or waiting to open, in the order of their requests. */
const queue = new Set<Entry>()

const processQueue = () => {
  if (waitForSystemWindows(processQueue)) return
  for (const entry of queue) {
    const {parent, phase} = entry.modal
    const hasOpenModal = (parentModal: QueuedModal | undefined) =>
      [...queue].some(
        other =>
          other !== entry &&
          other.modal.parent === parentModal &&
          other.modal.phase !== 'hidden' &&
          !other.isCovered,
      )
    if (phase === 'hidden') {
      const canOpen = !parent || (parent.phase === 'open' && parent.isVisible())
      if (!entry.isVisible) queue.delete(entry)
      else if (canOpen && !hasOpenModal(parent)) entry.setPhase('opening')
    } else if (phase === 'open' && !entry.modal.isVisible() && !hasOpenModal(entry.modal)) {
      entry.setPhase(entry.isSwiped ? 'hidden' : 'closing')
    }
  }
}

/**
 * Opens and closes modals one after the other on iOS. iOS ignores a modal that opens while another one of the
 * same screen is open or animating. One that is closed while it is opening, or while another one is open
 * above it, stays as an invisible view that blocks all touches. React Native doesn't retry in either case. The
 * same applies below a system window, such as the photo picker.
 */
export const createQueuedModal = (
  onPhaseChange: (phase: Phase) => void,
  parent?: QueuedModal,
): QueuedModal => {
  let phase: Phase = 'hidden'
  let timer: ReturnType<typeof setTimeout> | undefined
  let isUnmounted = false
  const startTimeout = (run: () => void) => {
    clearTimeout(timer)
    timer = setTimeout(run, overlayTimeout)
  }
  const entry: Entry = {
    isSwiped: false,
    isCovered: false,
    isVisible: false,
    setPhase: next => {
      clearTimeout(timer)
      phase = next
      entry.isSwiped = false
      entry.isCovered = false
      if (!isUnmounted) onPhaseChange(next)
      if (next === 'opening') {
        startTimeout(() => {
          entry.setPhase('open')
          entry.isCovered = true
          processQueue()
        })
      }
      if (next === 'closing') startTimeout(() => entry.setPhase('hidden'))
      processQueue()
    },
    modal: {
      isVisible: () => entry.isVisible && (parent?.isVisible() ?? true),
      unmount: () => {
        isUnmounted = true
        entry.isVisible = false
        // The component is unmounted, so no `onDismiss` will follow: the timeout ends the closing phase.
        if (phase !== 'hidden') entry.setPhase('closing')
        else queue.delete(entry)
      },
      handleDismissed: () => {
        if (phase === 'closing') entry.setPhase('hidden')
      },
      handleShown: () => {
        if (phase === 'opening' || entry.isCovered) entry.setPhase('open')
      },
      handleSwiped: () => {
        if (phase !== 'open') return
        entry.isSwiped = true
        // If the owner keeps the modal visible after the swipe, it opens again.
        startTimeout(() => entry.setPhase('hidden'))
      },
      parent,
      get phase() {
        return phase
      },
      setVisible: isVisible => {
        isUnmounted = false
        entry.isVisible = isVisible
        if (isVisible) queue.add(entry)
        processQueue()
      },
    },
  }
  return entry.modal
}
