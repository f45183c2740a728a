import {useContext, useEffect, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {EventNotificationMode} from '@/model/events/EventNotificationMode'
import type {EventRecord} from '@/model/events/eventRecords'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useTranslation} from '@/translations/useTranslation'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import type {ImageSrcType} from './cover/EventCover'
import {useCoverWork} from './cover/useCoverWork'
import {
  type EventForm,
  eventFormMerges,
  fillFormFromEvent,
  isOver,
  validateEventForm,
} from './eventForm'
import {explainSaveFailure} from './explainSaveFailure'
import {useSaveEvent} from './useSaveEvent'

type EditingOptions = {
  dateTimestamp: number
  event: EventRecord | null
  isDuplicating: boolean
  notificationMode: EventNotificationMode
  /** Brings a part of the form into view. */
  showField: (field: keyof EventForm) => void
}

type SavedEvent = {eventId: string; goOn: () => void}

/** The form over an event, and the one way in which it is checked and stored. */
export const useEventEditing = (options: EditingOptions) => {
  const {dateTimestamp, event, isDuplicating, notificationMode, showField} = options
  const logger = useLoggingService()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const {t} = useTranslation()
  const currency = communityProfile?.presentmentCurrency || 'usd'
  const edited = isDuplicating ? null : event

  const [newTypeId] = useState(randomUuid)
  const source = {communityProfile, dateTimestamp, event, isDuplicating, newTypeId, userId}
  const [proposal] = useState(() => fillFormFromEvent(source))
  const saveEvent = useSaveEvent({
    communityId,
    currency,
    edited,
    sourceId: isDuplicating ? (event?.eventId ?? '') : '',
  })
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [coverWork, followCover] = useCoverWork()
  const coverSource = useRef<ImageSrcType>(event?.image ? 'unchanged' : 'none')
  const [isWaiting, setIsWaiting] = useState(false)
  const isLocked = useRef(false)
  const task = useRef({image: undefined as string | undefined, isLive: false})
  const saved = useRef<SavedEvent>(null)
  /** Ends the wait for a cover; whoever leaves meanwhile publishes nothing. */
  const stopWaiting = useRef(() => {})
  useEffect(() => () => stopWaiting.current(), [])

  const tellOfFailure = (error: unknown) => setAlert(explainSaveFailure(error))

  const form = useRecordForm<EventForm>({
    merges: eventFormMerges,
    onSaveError: tellOfFailure,
    record: edited ? fillFormFromEvent(source) : proposal,
    save: async (changes, formValues) => {
      try {
        saved.current = await saveEvent({
          ...task.current,
          changes,
          imageSrcType: coverSource.current,
          notificationMode: isOver(formValues.times, edited)
            ? EventNotificationMode.SILENT
            : notificationMode,
          values: formValues,
        })
      } catch (error) {
        // The record itself may hold somebody's address.
        const message = edited ? 'error updating event' : 'error creating event'
        logger.logError(error, message, {eventId: edited?.eventId ?? ''})
        throw error
      }
    },
  })
  const {resetChanges, guard, hasChanges, isSaving, setValue, submit, values = proposal} = form

  /** Answers whether the cover is where it belongs. */
  const waitForCover = async () => {
    if (coverWork === 'generating') {
      setAlert([t('events:imageProcessingErrorTitle'), t('events:imageProcessingErrorBody')])
      showField('image')
      return false
    }
    if (!coverWork) return true
    setIsWaiting(true)
    const stopped = Promise.withResolvers<null>()
    stopWaiting.current = () => stopped.resolve(null)
    const result = await Promise.race([coverWork, stopped.promise])
    setIsWaiting(false)
    if (result?.success) task.current.image = result.downloadUrl
    else if (result) tellOfFailure(undefined)
    return result?.success ?? false
  }

  /** Answers whether the event can be stored as it is. Of two presses the first one counts. */
  const check = async ({isLive}: {isLive: boolean}) => {
    if (isLocked.current) return false
    const name = values.name.trim()
    if (name !== values.name) setValue('name', name)
    const complaint = validateEventForm({currency, edited, values})
    // A cover that is still being drawn comes right after the name.
    if (complaint && (complaint.field === 'name' || coverWork !== 'generating')) {
      setAlert([complaint.title, complaint.body])
      showField(complaint.field)
      return false
    }
    isLocked.current = true
    task.current = {image: undefined, isLive}
    const hasCover = await waitForCover()
    isLocked.current = false
    return hasCover
  }

  /** Answers the stored event; null where it was refused. */
  const save = async () => {
    if (!(await submit())) return null
    resetChanges()
    return saved.current
  }

  return {
    alert,
    check,
    currency,
    edited,
    followCover,
    resetChanges,
    guard: {...guard, hasUnsavedChanges: guard.hasUnsavedChanges || coverWork !== null},
    hasChanges,
    isBusy: isSaving || isWaiting,
    isWaiting,
    save,
    setAlert,
    setCoverSource: (imageSource: ImageSrcType) => {
      coverSource.current = imageSource
    },
    setValue,
    stopWaiting: () => stopWaiting.current(),
    values,
  }
}
