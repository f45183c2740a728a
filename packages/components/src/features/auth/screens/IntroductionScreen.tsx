import {View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {Introduction} from './Introduction'

/** Start screen for users without a group. */
export function IntroductionScreen() {
  const logger = useLoggingService()
  const {goToMarketplaceBrowse, goToNewGroupFlow} = useZorviNavigation()

  const createGroup = () => {
    logger.logEvent(AnalyticsEvent.INTRO_CREATE_COMMUNITY)
    goToNewGroupFlow('welcome', logger)
  }
  const findGroups = () => {
    logger.logEvent(AnalyticsEvent.INTRO_FIND_COMMUNITY)
    goToMarketplaceBrowse()
  }

  return (
    <View style={SharedStyles.screenContainer}>
      <Introduction onCreateGroupStart={createGroup} onFindGroups={findGroups} />
    </View>
  )
}
