import {type ReactNode, useState} from 'react'
import {DynamicLinksServiceContext} from './DynamicLinksService'
import {MobileDynamicLinksService} from './MobileDynamicLinksService'

export function DynamicLinksServiceProvider({children}: {children: ReactNode}) {
  const [service] = useState(() => new MobileDynamicLinksService())
  return (
    <DynamicLinksServiceContext.Provider value={service}>
      {children}
    </DynamicLinksServiceContext.Provider>
  )
}
