import {useLoggingService} from '../../analytics/LoggingContext'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {useAppDispatch} from '../../store/useAppDispatch'

export const useStartNewGroup = () => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return () => dispatch(navigation.goToNewGroupFlow('discovery', logger))
}
