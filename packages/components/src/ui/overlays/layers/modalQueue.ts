/**
 * Opens and closes modals one after the other on iOS. iOS ignores a modal that opens while another one of the
 * same screen is open or animating. One that is closed while it is opening, or while another one is open
 * above it, stays as an invisible view that blocks all touches. React Native doesn't retry in either case.
 */
type Phase = 'closing' | 'hidden' | 'open' | 'opening'

export type QueuedModal = {
  isWanted: () => boolean
  /** Called when the component that renders the modal unmounts. */
  leave: () => void
  noteGone: () => void
  noteShown: () => void
  noteSwiped: () => void
  readonly outer: QueuedModal | undefined
  readonly phase: Phase
  want: (isWanted: boolean) => void
}

type Entry = {
  /** iOS has reported nothing: the modal's screen is covered by another one. */
  isUnseen: boolean
  isSwiped: boolean
  isWanted: boolean
  move: (phase: Phase) => void
  window: QueuedModal
}

/** In ms; longer than any opening or closing animation. */
export const overlayTimeout = 1000

/** Modals that are visible or waiting to open, in the order of their requests. */
const stage = new Set<Entry>()

const goOn = () => {
  for (const entry of stage) {
    const {outer, phase} = entry.window
    const holdsPlace = (within: QueuedModal | undefined) =>
      [...stage].some(
        other =>
          other !== entry &&
          other.window.outer === within &&
          other.window.phase !== 'hidden' &&
          !other.isUnseen,
      )
    if (phase === 'hidden') {
      const canOpen = !outer || (outer.phase === 'open' && outer.isWanted())
      if (!entry.isWanted) stage.delete(entry)
      else if (canOpen && !holdsPlace(outer)) entry.move('opening')
    } else if (phase === 'open' && !entry.window.isWanted() && !holdsPlace(entry.window)) {
      entry.move(entry.isSwiped ? 'hidden' : 'closing')
    }
  }
}

export const createQueuedModal = (
  tell: (phase: Phase) => void,
  outer?: QueuedModal,
): QueuedModal => {
  let phase: Phase = 'hidden'
  let timer: ReturnType<typeof setTimeout> | undefined
  let hasLeft = false
  const later = (run: () => void) => {
    clearTimeout(timer)
    timer = setTimeout(run, overlayTimeout)
  }
  const entry: Entry = {
    isSwiped: false,
    isUnseen: false,
    isWanted: false,
    move: next => {
      clearTimeout(timer)
      phase = next
      entry.isSwiped = false
      entry.isUnseen = false
      if (!hasLeft) tell(next)
      if (next === 'opening') {
        later(() => {
          entry.move('open')
          entry.isUnseen = true
          goOn()
        })
      }
      if (next === 'closing') later(() => entry.move('hidden'))
      goOn()
    },
    window: {
      isWanted: () => entry.isWanted && (outer?.isWanted() ?? true),
      leave: () => {
        hasLeft = true
        entry.isWanted = false
        // The component is unmounted, so no `onDismiss` will follow: the timeout ends the closing phase.
        if (phase !== 'hidden') entry.move('closing')
        else stage.delete(entry)
      },
      noteGone: () => {
        if (phase === 'closing') entry.move('hidden')
      },
      noteShown: () => {
        if (phase === 'opening' || entry.isUnseen) entry.move('open')
      },
      noteSwiped: () => {
        if (phase !== 'open') return
        entry.isSwiped = true
        // If the owner keeps the modal visible after the swipe, it opens again.
        later(() => entry.move('hidden'))
      },
      outer,
      get phase() {
        return phase
      },
      want: isWanted => {
        hasLeft = false
        entry.isWanted = isWanted
        if (isWanted) stage.add(entry)
        goOn()
      },
    },
  }
  return entry.window
}
