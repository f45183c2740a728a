import type {Page} from 'playwright-core'

type Store = {dispatch: (action: object) => void; getState: () => Record<string, unknown>}
type Fiber = {child?: Fiber; memoizedProps?: {store?: Store}}

/** Finds the Redux store in React's internal tree, so that the app needs no code for tests. */
const findStore = () => {
  const root = document.getElementById('root')
  const key = Object.keys(root ?? {}).find(name => name.startsWith('__reactContainer$'))
  let fiber: Fiber | undefined = key && root ? Reflect.get(root, key) : undefined
  while (fiber && !fiber.memoizedProps?.store?.getState) fiber = fiber.child
  return fiber?.memoizedProps?.store
}

export const readState = async <Slice>(page: Page, slice: string): Promise<Slice> =>
  page.evaluate(`(${findStore})()?.getState()[${JSON.stringify(slice)}]`)

export const dispatch = (page: Page, action: object): Promise<void> =>
  page.evaluate(`void (${findStore})()?.dispatch(${JSON.stringify(action)})`)

/**
 * Stores a slice of the state when the first text is rendered, for pages opened from now on, as
 * `globalThis.firstRenderedState`.
 */
export const storeFirstRenderedState = async (page: Page, slice: string) =>
  page.context().addInitScript(`{
    const watch = new MutationObserver(() => {
      if (!document.getElementById('root')?.textContent) return
      watch.disconnect()
      globalThis.firstRenderedState = (${findStore})()?.getState()[${JSON.stringify(slice)}]
    })
    watch.observe(document, {childList: true, subtree: true})
  }`)
