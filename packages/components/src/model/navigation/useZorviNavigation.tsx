import {createContext, type ReactNode, useContext} from 'react'
import type {ZorviNavigation} from './ZorviNavigation'

const doNothing = () => undefined

/** Navigation for components rendered on their own: operations that aren't given do nothing. */
export const partialNavigation = (operations: Partial<ZorviNavigation>) =>
  new Proxy(operations, {
    get: (target, name) => Reflect.get(target, name) ?? doNothing,
  }) as ZorviNavigation

const ZorviNavigationContext = createContext(partialNavigation({}))

export const useZorviNavigation = () => useContext(ZorviNavigationContext)

export function ZorviNavigationProvider(props: {children: ReactNode; value: ZorviNavigation}) {
  return <ZorviNavigationContext value={props.value}>{props.children}</ZorviNavigationContext>
}
