import {useZorviConfig} from '../../config/ZorviConfigContext'
import type {LinkOptions} from './appLinks'
import {readRecordLink} from './recordLinks'
import {useZorviNavigation} from './useZorviNavigation'

/** Opens what a link that came with a record may open, and nothing else. */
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
