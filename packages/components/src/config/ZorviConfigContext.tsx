import {createContext, type ReactNode, useContext} from 'react'
import {GetZorviConfig, type ZorviConfig} from './ZorviConfig'

const ZorviConfigContext = createContext<ZorviConfig>(GetZorviConfig())

export function ZorviConfigContextProvider(props: {children: ReactNode; config: ZorviConfig}) {
  return (
    <ZorviConfigContext.Provider value={props.config}>{props.children}</ZorviConfigContext.Provider>
  )
}

export const useZorviConfig = () => useContext(ZorviConfigContext)
