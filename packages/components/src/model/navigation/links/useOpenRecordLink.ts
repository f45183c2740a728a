import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useZorviNavigation} from '../useZorviNavigation'
import type {LinkOptions} from './appLinks'
import {readRecordLink} from './recordLinks'

/** Opens a link from a database record if it is allowed, and returns whether it was. */
export const useOpenRecordLink = () => {
  const config = useZorviConfig()
  const navigation = useZorviNavigation()
  return (link = '', options?: LinkOptions) => {
    const target = readRecordLink(link, config)
    if (!target) return false
    if ('path' in target) navigation.goToDeepLink(target.path, options)
    else navigation.goToExternalUri(target.uri)
    return true
  }
}
