import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'

export const useStartNewGroup = () => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return () => navigation.goToNewGroupFlow('discovery', logger)
}
