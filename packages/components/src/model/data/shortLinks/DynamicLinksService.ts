import {createContext, useContext} from 'react'
import type {ZorviConfig} from '@/config/ZorviConfig'
import type {LoggingService} from '@/model/analytics/LoggingService'

export type DynamicLinkRequest = {
  navigation?: {forcedRedirectEnabled?: boolean}
  /** begins with "/" and may carry a query */
  path: string
  /** People without the app are sent to its store listing. */
  requireApp: boolean
  /** the preview where the link is shared */
  social?: {description?: string; imageUrl?: string; title?: string}
  zorviConfig: ZorviConfig
}

export type DynamicLinksService = {
  generateLink: (request: DynamicLinkRequest) => Promise<string>
  /** Falls back to the long link. */
  generateShortLink: (
    request: DynamicLinkRequest,
    logger: Pick<LoggingService, 'logError'>,
  ) => Promise<string>
}

export const NullDynamicLinksService: DynamicLinksService = {
  generateLink: async () => '',
  generateShortLink: async () => '',
}

export const DynamicLinksServiceContext = createContext(NullDynamicLinksService)

export const useDynamicLinksService = () => useContext(DynamicLinksServiceContext)
