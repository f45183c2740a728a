import {useContext, useEffect, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {EventNotificationMode} from '@/model/events/EventNotificationMode'
import type {EventRecord} from '@/model/events/eventRecords'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import type {ImageSrcType} from './cover/EventCover'
import {usePendingCover} from './cover/usePendingCover'
import {
  type EventForm,
  endOf,
  eventFormMerges,
  fillFormFromEvent,
  findFormCurrency,
  isOver,
  movesRecurringDate,
  validateEventForm,
} from './eventForm'
import {explainSaveFailure} from './explainSaveFailure'
import {useSaveEvent} from './useSaveEvent'

type EditingOptions = {
  dateTimestamp: number
  event: EventRecord | null
  isDuplicating: boolean
  movesFollowingDates: boolean
  notificationMode: EventNotificationMode
  /** Scrolls to a field of the form. */
  showField: (field: keyof EventForm) => void
}

type SavedEvent = {eventId: string; leaveEditor: () => void}

/** State of the event form: values, validation, the pending cover and saving. */
export const useEventEditing = (options: EditingOptions) => {
  const {dateTimestamp, event, isDuplicating, showField} = options
  const {movesFollowingDates, notificationMode} = options
  const logger = useLoggingService()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const {t} = useTranslation()
  const edited = isDuplicating ? null : event
  const currency = findFormCurrency(edited, communityProfile)

  const [newTypeId] = useState(randomUuid)
  const source = {communityProfile, dateTimestamp, event, isDuplicating, newTypeId, userId}
  const [initialValues] = useState(() => fillFormFromEvent(source))
  const saveEvent = useSaveEvent({
    communityId,
    currency,
    edited,
    sourceId: isDuplicating ? (event?.eventId ?? '') : '',
  })
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [pendingCover, trackCover] = usePendingCover()
  const coverSource = useRef<ImageSrcType>(event?.image ? 'unchanged' : 'none')
  const [isWaiting, setIsWaiting] = useState(false)
  const isPreparing = useRef(false)
  const saveOptions = useRef({image: undefined as string | undefined, isLive: false})
  const saved = useRef<SavedEvent>(null)
  /**
   * Stops waiting for the cover upload. Also runs on unmount, so that leaving the editor publishes nothing.
   */
  const stopWaiting = useRef(() => {})
  useEffect(() => () => stopWaiting.current(), [])

  const showSaveError = (error: unknown) => setAlert(explainSaveFailure(error))

  const form = useRecordForm<EventForm>({
    merges: eventFormMerges,
    onSaveError: showSaveError,
    record: edited ? fillFormFromEvent(source) : initialValues,
    save: async (changes, formValues) => {
      try {
        saved.current = await saveEvent({
          ...saveOptions.current,
          changes,
          imageSrcType: coverSource.current,
          movesFollowingDates: movesFollowingDates && endOf(formValues.times) > Date.now(),
          notificationMode: isOver(formValues.times, edited)
            ? EventNotificationMode.SILENT
            : notificationMode,
          values: formValues,
        })
      } catch (error) {
        // Logs only the id, because the record may contain an address.
        const message = edited ? 'error updating event' : 'error creating event'
        logger.logError(error, message, {eventId: edited?.eventId ?? ''})
        throw error
      }
    },
  })
  const {resetChanges, guard, hasChanges, isSaving, setValue, submit, values = initialValues} = form
  // A past date is probably a mistake, and the next one is created before the host corrects it.
  const isInFuture = useClock(now => endOf(values.times) > now)

  /**
   * Waits for the cover upload. Returns false if it failed, was canceled, or the image is still being
   * generated.
   */
  const waitForCover = async () => {
    if (pendingCover === 'generating') {
      setAlert([t('events:imageProcessingErrorTitle'), t('events:imageProcessingErrorBody')])
      showField('image')
      return false
    }
    if (!pendingCover) return true
    setIsWaiting(true)
    const stopped = Promise.withResolvers<null>()
    stopWaiting.current = () => stopped.resolve(null)
    const result = await Promise.race([pendingCover, stopped.promise])
    setIsWaiting(false)
    if (result?.success) saveOptions.current.image = result.downloadUrl
    else if (result) showSaveError(undefined)
    return result?.success ?? false
  }

  /**
   * Validates the form and waits for the cover. Returns whether the event can be saved. Ignores further
   * presses meanwhile.
   */
  const prepareSave = async ({isLive}: {isLive: boolean}) => {
    if (isPreparing.current) return false
    const name = values.name.trim()
    if (name !== values.name) setValue('name', name)
    const formError = validateEventForm({currency, edited, values})
    // While a cover is being generated, only a missing name is reported first. Other errors follow once the
    // cover is ready.
    if (formError && (formError.field === 'name' || pendingCover !== 'generating')) {
      setAlert([formError.title, formError.body])
      showField(formError.field)
      return false
    }
    isPreparing.current = true
    saveOptions.current = {image: undefined, isLive}
    const isCoverReady = await waitForCover()
    isPreparing.current = false
    return isCoverReady
  }

  /** Returns the saved event, or null if saving failed. */
  const save = async () => {
    if (!(await submit())) return null
    resetChanges()
    return saved.current
  }

  return {
    alert,
    prepareSave,
    currency,
    edited,
    trackCover,
    resetChanges,
    guard: {...guard, hasUnsavedChanges: guard.hasUnsavedChanges || pendingCover !== null},
    hasChanges,
    isBusy: isSaving || isWaiting,
    isWaiting,
    movesRecurringDate: isInFuture && movesRecurringDate({changes: form.changes, edited, values}),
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
