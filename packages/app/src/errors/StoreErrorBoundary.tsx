import {type ComponentType, type ReactNode, useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectStoreError} from '@/model/store/uiSelectors'

/** Only logs the names of the fields: the values may be personal data. */
const fieldNames = (payload: string) => {
  const fields: unknown = JSON.parse(payload || '""')
  return JSON.stringify(typeof fields === 'object' && fields ? Object.keys(fields) : '')
}

type StoreErrorBoundaryProps = {children: ReactNode; fallback: ComponentType}

/**
 * After an error in a reducer, the state may be inconsistent, so the fallback stays until the app restarts.
 */
export function StoreErrorBoundary({children, fallback: Fallback}: StoreErrorBoundaryProps) {
  const logger = useLoggingService()
  const storeError = useSelector(selectStoreError)
  const [hasFailed, setHasFailed] = useState(false)
  if (storeError && !hasFailed) setHasFailed(true)

  useEffect(() => {
    if (!storeError) return
    const payload = fieldNames(storeError.payload)
    logger.logEvent(AnalyticsEvent.APP_STORE_ERROR, {...storeError, payload})
  }, [logger, storeError])

  return hasFailed ? <Fallback /> : children
}
