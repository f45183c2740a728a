/**
 * An iPhone refuses a window that opens while another one of the same screen stands or moves, and one
 * that is closed while it still opens, or while another stands on it, stays as an empty sheet that takes
 * each touch. React Native asks once and never again. So each window waits here for its turn.
 */
type Phase = 'closing' | 'hidden' | 'open' | 'opening'

export type StagedWindow = {
  isWanted: () => boolean
  /** With its screen, or with the part of it that holds the window. */
  leave: () => void
  noteGone: () => void
  noteShown: () => void
  noteSwiped: () => void
  readonly outer: StagedWindow | undefined
  readonly phase: Phase
  want: (isWanted: boolean) => void
}

type Entry = {
  /** The system has told nothing: the window's screen lies under another one. */
  isUnseen: boolean
  isSwiped: boolean
  isWanted: boolean
  move: (phase: Phase) => void
  window: StagedWindow
}

/** More than any window takes to open or to close. */
export const overlayTimeout = 1000

/** Those that are wanted or not yet gone; whoever has waited longest comes first. */
const stage = new Set<Entry>()

const goOn = () => {
  for (const entry of stage) {
    const {outer, phase} = entry.window
    const holdsPlace = (within: StagedWindow | undefined) =>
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

export const createStagedWindow = (
  tell: (phase: Phase) => void,
  outer?: StagedWindow,
): StagedWindow => {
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
        // Nobody is left to hear when it has gone.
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
        // Whoever doesn't let it go gets it back.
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
