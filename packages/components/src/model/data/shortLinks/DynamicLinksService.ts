import {createContext, useContext} from 'react'
import type {ZorviConfig} from '@/config/ZorviConfig'
import type {LoggingService} from '@/model/analytics/LoggingService'

export type DynamicLinkRequest = {
  navigation?: {forcedRedirectEnabled?: boolean}
  /** starts with "/" and may include a query */
  path: string
  /** Users without the app are sent to its store page. */
  requireApp: boolean
  /** the preview that messengers and social networks show */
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
