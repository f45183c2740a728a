import {useContext, useState} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {useContactsQuery} from '@/model/invites/contacts/useContactsQuery'
import {GandroContext} from '@/ui/flow/GandroContext'

type ContactsStepInputs = {
  /** The flow, as analytics know it. */
  context: string
  /** For tests, whose device has nobody to ask. */
  isGranted?: boolean
  screen: string
}

/** A step that asks for the phone's contacts, and leads on once they may be read. */
export const useContactsStep = ({context, isGranted = false, screen}: ContactsStepInputs) => {
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const {requestPermissions} = useContactsPermissions({enabled: true})
  // Tells the back end of the contacts as soon as they may be read.
  useContactsQuery({enabled: true, upload: true})
  const [isAsking, setIsAsking] = useState(false)

  const enable = async () => {
    setIsAsking(true)
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Enable, {context})
    try {
      if (isGranted || (await requestPermissions(screen, true))) await onNext()
    } catch {
      // The step stays, and the button can be pressed again.
    }
    setIsAsking(false)
  }
  const skip = () => {
    logger.logEvent(AnalyticsEvent.ContactsPermissions_Skip, {context})
    void onNext()
  }
  return {enable: () => void enable(), isAsking, skip}
}
