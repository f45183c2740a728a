import type {ReactNode} from 'react'
import {type DynamicLinksService, DynamicLinksServiceContext} from './DynamicLinksService'
import {MobileDynamicLinksService} from './MobileDynamicLinksService'

/** Made for each link: most runs make none, and none is made before the first screen. */
const service: DynamicLinksService = {
  generateLink: request => new MobileDynamicLinksService().generateLink(request),
  generateShortLink: (request, logger) =>
    new MobileDynamicLinksService().generateShortLink(request, logger),
}

export function DynamicLinksServiceProvider({children}: {children: ReactNode}) {
  return (
    <DynamicLinksServiceContext.Provider value={service}>
      {children}
    </DynamicLinksServiceContext.Provider>
  )
}
