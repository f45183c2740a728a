import type {ReactNode} from 'react'
import {type DynamicLinksService, DynamicLinksServiceContext} from './DynamicLinksService'
import {MobileDynamicLinksService} from './MobileDynamicLinksService'

/** Creates the service only when a link is generated, which most sessions never do. */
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
