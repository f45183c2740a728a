import {AnalyticsEvent} from '@zorvi/components/src/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@zorvi/components/src/model/analytics/LoggingContext'
import {selectStoreError} from '@zorvi/components/src/model/store/uiSelectors'
import {type ComponentType, type ReactNode, useEffect, useState} from 'react'
import {useSelector} from 'react-redux'

type StoreErrorBoundaryProps = {children: ReactNode; fallback: ComponentType}

/** After a reducer has thrown, the state can't be trusted to draw from until the app has restarted. */
export function StoreErrorBoundary({children, fallback: Fallback}: StoreErrorBoundaryProps) {
  const logger = useLoggingService()
  const storeError = useSelector(selectStoreError)
  const [hasFailed, setHasFailed] = useState(false)
  if (storeError && !hasFailed) setHasFailed(true)

  useEffect(() => {
    if (storeError) logger.logEvent(AnalyticsEvent.APP_STORE_ERROR, {...storeError})
  }, [logger, storeError])

  return hasFailed ? <Fallback /> : children
}
