import {useContext, useState} from 'react'
import {GandroContext} from '../../../ui/flow/GandroContext'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '../../data/FirebaseFunctionsCallable'
import type {PrivateInfoFormValues} from '../../standIns/privateInfo'
import {CommunityContext} from '../CommunityContext'

/** Saves what a step of a flow has asked, and leads on. */
export const useSavePrivateInfo = (context: string) => {
  const logger = useLoggingService()
  const {communityId} = useContext(CommunityContext)
  const {onNext} = useContext(GandroContext)
  const [isSaving, setIsSaving] = useState(false)

  const save = async (responses: PrivateInfoFormValues) => {
    setIsSaving(true)
    logger.logEvent(AnalyticsEvent.PrivateInfo_Submitted, {context})
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'members-savePrivateInfo',
        payload: {communityId, responses},
      })
      await onNext()
    } catch (error) {
      // The answers are for the group's leaders alone: logs tell the names of the fields only.
      logger.logError(error, 'saving private info', {communityId, fields: Object.keys(responses)})
    }
    setIsSaving(false)
  }
  return {isSaving, save}
}
