import type {Page} from 'playwright-core'

type Store = {dispatch: (action: object) => void; getState: () => Record<string, unknown>}
type Fiber = {child?: Fiber; memoizedProps?: {store?: Store}}

/** Finds the app's store where React keeps it, so that the app needs no door for tests. */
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

/** In the pages that this phone opens from now on: the slice as it was when the first text stood. */
export const keepFirstDrawn = async (page: Page, slice: string) =>
  page.context().addInitScript(`{
    const watch = new MutationObserver(() => {
      if (!document.getElementById('root')?.textContent) return
      watch.disconnect()
      globalThis.firstDrawn = (${findStore})()?.getState()[${JSON.stringify(slice)}]
    })
    watch.observe(document, {childList: true, subtree: true})
  }`)
