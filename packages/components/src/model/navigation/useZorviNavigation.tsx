import {createContext, type ReactNode, useContext} from 'react'
import type {ZorviNavigation} from './ZorviNavigation'

const goNowhere = () => undefined

/** Goes only where the given operations lead, for a part of the app that is drawn on its own. */
export const partialNavigation = (operations: Partial<ZorviNavigation>) =>
  new Proxy(operations, {
    get: (known, name) => Reflect.get(known, name) ?? goNowhere,
  }) as ZorviNavigation

const ZorviNavigationContext = createContext(partialNavigation({}))

export const useZorviNavigation = () => useContext(ZorviNavigationContext)

export function ZorviNavigationProvider(props: {children: ReactNode; value: ZorviNavigation}) {
  return <ZorviNavigationContext value={props.value}>{props.children}</ZorviNavigationContext>
}
