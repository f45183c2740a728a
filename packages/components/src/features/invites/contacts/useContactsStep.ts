import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useContactsQuery} from '@/model/invites/contacts/useContactsQuery'
import {GandroContext} from '@/ui/flow/GandroContext'

type ContactsStepInputs = {
  /** The flow's name in analytics events. */
  context: string
  /** Skips the permission request, which end-to-end tests can't answer. */
  isGranted?: boolean
  screen: string
}

/** For a step that asks for access to the phone's contacts, and continues once it is granted. */
export const useContactsStep = ({context, isGranted = false, screen}: ContactsStepInputs) => {
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const {requestPermissions} = useContactsPermissions({enabled: true})
  // Uploads the contacts as soon as access is granted.
  useContactsQuery({enabled: true, upload: true})
  const [isAsking, setIsAsking] = useState(false)

  const enable = async () => {
    setIsAsking(true)
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Enable, {context})
    try {
      if (isGranted || (await requestPermissions(screen, true))) await onNext()
    } catch {
      // The step stays open, so the user can try again.
    }
    setIsAsking(false)
  }
  const skip = () => {
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Skip, {context})
    void onNext()
  }
  return {enable: () => void enable(), isAsking, skip}
}
