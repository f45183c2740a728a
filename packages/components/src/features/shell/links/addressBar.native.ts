import type {LinkingOptions, ParamListBase} from '@react-navigation/native'
import type {LinkDriver} from './LinkDriver'

/** A phone has no address bar. */
export const followAddressBar = (
  _driver: Pick<LinkDriver, 'openPath'>,
  _getCommunityId: () => string,
): LinkingOptions<ParamListBase> | undefined => undefined

/** A phone's back button knows the screens alone. */
export const openAbovePage = (open: () => void): void => open()
