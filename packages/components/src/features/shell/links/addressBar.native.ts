import type {LinkingOptions, ParamListBase} from '@react-navigation/native'
import type {LinkDriver} from './LinkDriver'

/** Phones have no address bar. */
export const createLinkingOptions = (
  _driver: Pick<LinkDriver, 'openAddress'>,
  _getCommunityId: () => string,
): LinkingOptions<ParamListBase> | undefined => undefined

/** On phones, going back depends only on the open screens. */
export const openWithHistoryEntry = (open: () => void): void => open()
