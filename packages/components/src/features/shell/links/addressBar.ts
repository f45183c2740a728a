import type {LinkingOptions, ParamListBase} from '@react-navigation/native'
import type {LinkDriver} from './LinkDriver'
import {pathOfState} from './pathOfState'
import {actionOfState, navigatorRef} from '../../navigation/RootNavigation'

/** Keeps the browser's address and its back and forward buttons in step with the screens. */
export const followAddressBar = (
  driver: Pick<LinkDriver, 'openPath'>,
  getCommunityId: () => string,
): LinkingOptions<ParamListBase> | undefined => ({
  getActionFromState: actionOfState,
  getPathFromState: state => pathOfState(state, {communityId: getCommunityId()}),
  // The driver has already opened the address that the page was loaded with.
  getStateFromPath: path => (navigatorRef.isReady() ? driver.openPath(path) : undefined),
  prefixes: [],
})
