import {randomUuid} from '@/model/device/randomUuid'
import {hasUnsavedForm} from '@/ui/forms/unsavedForms'

type PageState = {id?: string; isSpare?: boolean; place?: number} | null

type Page = {address: string; place: number; state: PageState}

/**
 * Follows the browser's list of pages, and tells of each move there that the app didn't ask for, with the page
 * that was left. Browsers differ in what they say of a move, so the app remembers its own ones, and each page
 * keeps its place in the list, also over a reload.
 */
export const trackBrowserHistory = (
  onForeignMove: (event: PopStateEvent, left: Page, place: number) => void,
) => {
  const {history, location} = globalThis
  // Whoever lays a page in another way for once does so on the object itself.
  const methods: History = Object.getPrototypeOf(history)
  const {back, go, pushState, replaceState} = Object.getOwnPropertyDescriptors(methods)
  const call = (method: PropertyDescriptor, ...given: unknown[]) =>
    void Reflect.apply(method.value, history, given)

  const look = (): Page => {
    const state: PageState = history.state
    return {address: location.href, place: state?.place ?? 1, state}
  }
  let open = look()
  /** Where the app's own moves lead that are still under way. */
  let awaited: {arrive?: () => void; place: number}[] = []
  /** Where the browser was before it went to the open page unasked. */
  let leftAddress = ''

  const move = (steps: number, arrive?: () => void) => {
    // Where nothing lies there, none comes.
    if (steps !== 0) awaited.push({arrive, place: open.place + steps})
    call(go, steps)
  }
  methods.go = (steps = 0) => move(steps)
  methods.back = () => move(-1)
  methods.replaceState = (state: PageState, title, address) => {
    // Who is asked before they leave a form may stand at the page behind it already, which keeps its address.
    const isFormAhead =
      hasUnsavedForm() && !!address && new URL(address, location.href).href === leftAddress
    call(
      replaceState,
      {...state, place: open.state?.place},
      title,
      isFormAhead ? undefined : address,
    )
    open = look()
  }
  methods.pushState = (state: PageState, title, address) => {
    call(pushState, {...state, place: open.place + 1}, title, address)
    // There is nothing ahead any more.
    awaited = awaited.filter(({place}) => place <= open.place)
    open = look()
    leftAddress = ''
  }

  const hear = (event: PopStateEvent) => {
    const left = open
    open = look()
    const index = awaited.findIndex(({place}) => place === open.place)
    const own = awaited[index]
    awaited = awaited.slice(index + 1)
    leftAddress = own ? '' : left.address
    if (own?.arrive) {
      event.stopImmediatePropagation()
      own.arrive()
    } else if (!own && open.place !== left.place) onForeignMove(event, left, open.place)
  }
  // Before the listener of the screens.
  globalThis.addEventListener('popstate', hear, {capture: true})

  return {
    /**
     * Gives the page a second entry below its own, at place 0, so that going back from there doesn't leave the
     * app at once.
     */
    addBaseEntry: () => {
      // The screens know the page by its id.
      const id = history.state?.id ?? randomUuid()
      call(replaceState, {id, place: 0}, '')
      open = look()
      history.pushState({id}, '')
    },
    /** Goes to another page, of which the screens don't hear. */
    goSilently: move,
    stop: () => {
      globalThis.removeEventListener('popstate', hear, {capture: true})
      Object.defineProperties(methods, {back, go, pushState, replaceState})
    },
  }
}
