import {useLoggingService} from '../../../model/analytics/LoggingContext'
import {useZorviNavigation} from '../../../model/navigation/useZorviNavigation'
import {useAppDispatch} from '../../../model/store/useAppDispatch'

export const useStartNewGroup = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return () => dispatch(navigation.goToNewGroupFlow('discovery', logger))
}
