import {useEffect, useState} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useDynamicLinksService} from './DynamicLinksService'

/** Creates a short link to a path of the app. Returns '' until it is ready, and for an empty path. */
export const useShortLink = (path: string) => {
  const dynamicLinks = useDynamicLinksService()
  const logger = useLoggingService()
  const zorviConfig = useZorviConfig()
  const [made, setMade] = useState({link: '', path: ''})
  useEffect(() => {
    if (!path) return undefined
    let isCurrent = true
    void dynamicLinks
      .generateShortLink({path, requireApp: false, zorviConfig}, logger)
      .then(link => isCurrent && setMade({link, path}))
      // The link stays empty.
      .catch(() => undefined)
    return () => {
      isCurrent = false
    }
  }, [dynamicLinks, logger, path, zorviConfig])
  return made.path === path ? made.link : ''
}
