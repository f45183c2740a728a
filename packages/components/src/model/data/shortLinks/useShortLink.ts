import {useEffect, useState} from 'react'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useDynamicLinksService} from './DynamicLinksService'

/** The short link to a path of the app, empty until it is there; an empty path has none. */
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
      // Without a network there is nothing to share yet.
      .catch(() => undefined)
    return () => {
      isCurrent = false
    }
  }, [dynamicLinks, logger, path, zorviConfig])
  return made.path === path ? made.link : ''
}
