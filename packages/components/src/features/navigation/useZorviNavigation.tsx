import {createContext, type ReactNode, useContext} from 'react'
import type {ZorviNavigation} from './ZorviNavigation'

const stayHere = () => undefined

/** Without a provider a control may ask to go somewhere, and nothing happens. */
const ZorviNavigationContext = createContext<ZorviNavigation>({
  goBack: stayHere,
  goToDeepLink: stayHere,
  goToExternalUri: stayHere,
})

export const useZorviNavigation = () => useContext(ZorviNavigationContext)

export function ZorviNavigationProvider(props: {children: ReactNode; value: ZorviNavigation}) {
  return <ZorviNavigationContext value={props.value}>{props.children}</ZorviNavigationContext>
}
