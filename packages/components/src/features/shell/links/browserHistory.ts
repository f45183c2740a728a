import {randomUuid} from '@/model/device/randomUuid'
import {hasUnsavedForm} from '@/ui/forms/unsavedForms'

type EntryState = {id?: string; isSpare?: boolean; place?: number} | null

type HistoryEntry = {address: string; position: number; state: EntryState}

/**
 * Tracks the current entry of the browser's history. Reports when the user goes back or forward, with
 * the entry that they left. A popstate event contains neither the direction nor who caused it. So the
 * app records its own calls, and stores each entry's position in `history.state`, which survives a
 * reload.
 */
export const trackBrowserHistory = (
  onUserMove: (event: PopStateEvent, left: HistoryEntry, position: number) => void,
) => {
  const {history, location} = globalThis
  // Patches the prototype, because `openWithHistoryEntry` temporarily overrides methods on
  // `history` itself.
  const methods: History = Object.getPrototypeOf(history)
  const {back, go, pushState, replaceState} = Object.getOwnPropertyDescriptors(methods)
  const callOriginal = (method: PropertyDescriptor, ...args: unknown[]) =>
    void Reflect.apply(method.value, history, args)

  const readCurrentEntry = (): HistoryEntry => {
    const state: EntryState = history.state
    return {address: location.href, position: state?.place ?? 1, state}
  }
  let current = readCurrentEntry()
  /** The app's own moves that haven't arrived yet. */
  let pendingMoves: {onArrived?: () => void; position: number}[] = []
  /** The URL that the user left with the browser's buttons; '' after the app's own moves. */
  let previousAddress = ''

  const moveBy = (steps: number, onArrived?: () => void) => {
    // `go(0)` reloads the page, without a popstate event.
    if (steps !== 0) pendingMoves.push({onArrived, position: current.position + steps})
    callOriginal(go, steps)
  }
  methods.go = (steps = 0) => moveBy(steps)
  methods.back = () => moveBy(-1)
  methods.replaceState = (state: EntryState, title, address) => {
    // While the user is asked about unsaved changes, the browser may already be at the entry that
    // they want to open. That entry has to keep its URL.
    const isFormAhead =
      hasUnsavedForm() && !!address && new URL(address, location.href).href === previousAddress
    callOriginal(
      replaceState,
      {...state, place: current.state?.place},
      title,
      isFormAhead ? undefined : address,
    )
    current = readCurrentEntry()
  }
  methods.pushState = (state: EntryState, title, address) => {
    callOriginal(pushState, {...state, place: current.position + 1}, title, address)
    // A new entry discards the forward history.
    pendingMoves = pendingMoves.filter(({position}) => position <= current.position)
    current = readCurrentEntry()
    previousAddress = ''
  }

  const handlePopState = (event: PopStateEvent) => {
    const left = current
    current = readCurrentEntry()
    const index = pendingMoves.findIndex(({position}) => position === current.position)
    const ownMove = pendingMoves[index]
    pendingMoves = pendingMoves.slice(index + 1)
    previousAddress = ownMove ? '' : left.address
    if (ownMove?.onArrived) {
      event.stopImmediatePropagation()
      ownMove.onArrived()
    } else if (!ownMove && current.position !== left.position)
      onUserMove(event, left, current.position)
  }
  // Capture: runs before React Navigation's listener.
  globalThis.addEventListener('popstate', handlePopState, {capture: true})

  return {
    /**
     * Adds a second entry below the page's own, at position 0, so that going back from the page
     * doesn't leave the app at once.
     */
    addBaseEntry: () => {
      // React Navigation identifies the page by this id.
      const id = history.state?.id ?? randomUuid()
      callOriginal(replaceState, {id, place: 0}, '')
      current = readCurrentEntry()
      history.pushState({id}, '')
    },
    /** Moves in the history and then calls `onArrived`, without notifying React Navigation. */
    goSilently: moveBy,
    stop: () => {
      globalThis.removeEventListener('popstate', handlePopState, {capture: true})
      Object.defineProperties(methods, {back, go, pushState, replaceState})
    },
  }
}
