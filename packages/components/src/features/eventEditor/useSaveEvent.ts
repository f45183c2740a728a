import {useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {succeededDespiteError} from '@/model/data/calls/lostResponses'
import {FirebaseServerTimestamp} from '@/model/data/database/serverValues'
import {EventNotificationMode} from '@/model/events/EventNotificationMode'
import type {EventRecord} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {useUpdateEventMutation} from '@/model/events/queries/useUpdateEventMutation'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {ImageSrcType} from './cover/EventCover'
import {type EventForm, buildEventRecord, movesRecurringDate, replacesPlace} from './eventForm'
import {useOpenSavedEvent} from './useOpenSavedEvent'

type SaveEventOptions = {
  communityId: string
  currency: string
  /** The stored event; null for a new one. */
  edited: EventRecord | null
  /** The event being duplicated, or ''. */
  sourceId: string
}

type EventToSave = {
  changes: Partial<EventForm>
  /** The URL of a cover whose upload has just finished. The form's state may not contain it yet. */
  image?: string
  imageSrcType: ImageSrcType
  isLive: boolean
  /** Whether a recurring event's following dates get the new times and place too. */
  movesFollowingDates: boolean
  notificationMode: EventNotificationMode
  values: EventForm
}

/**
 * The stored values of these fields. The form can't provide them, since it fills empty fields with defaults.
 */
const pickFields = (event: EventRecord, names: readonly string[]) =>
  Object.fromEntries(names.map(name => [name, event[name as keyof EventRecord] ?? null]))

/** Returns a function that saves the event, and returns how to leave the editor afterwards. */
export const useSaveEvent = ({communityId, currency, edited, sourceId}: SaveEventOptions) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const openSavedEvent = useOpenSavedEvent()
  const {mutateAsync: update} = useUpdateEventMutation(communityId)
  // Kept for retries, so that a request whose response was lost doesn't create or announce the event twice.
  const [requestId] = useState(randomUuid)
  const [updateId] = useState(randomUuid)
  const userId = useSelector(selectActiveUserId)

  return async (toSave: EventToSave) => {
    const {changes, image, imageSrcType, isLive, movesFollowingDates, notificationMode, values} =
      toSave
    // The form moves a draft's single price to its registration types, so the old field is cleared.
    const movedPrice = edited?.isDraft &&
      edited.priceInCents && {priceInCents: 0, registrationTypes: values.registrationTypes}
    const fields = buildEventRecord({
      changes: edited ? {...changes, ...movedPrice} : values,
      currency,
      values,
    })
    const imageField = image === undefined ? {} : {image}
    const asRead = edited && pickFields(edited, Object.keys({...fields, ...imageField}))
    const sendsNotification = isLive && notificationMode !== EventNotificationMode.SILENT
    const now = FirebaseServerTimestamp()
    const notificationFields = sendsNotification
      ? {notificationMode, sendNotificationTimestamp: now}
      : {}
    if (edited && (!edited.isDraft || !isLive)) {
      const eventId = edited.eventId ?? ''
      const isDraft = edited.isDraft ?? false
      if (isDraft) {
        logger.logEvent(AnalyticsEvent.Events_Draft_Update, {eventId, notificationMode})
      } else {
        void dispatch(IncrementUserInteraction('Events_Update'))
        logger.logEvent(AnalyticsEvent.EVENTS_UPDATE, {eventId, imageSrcType, notificationMode})
      }
      const regularTimes = movesFollowingDates
        ? null
        : (edited.regularTimes ?? pickFields(edited, ['timestamp', 'timestampEnd', 'timezone']))
      const regularPlace = movesFollowingDates
        ? null
        : (edited.regularPlace ?? pickFields(edited, ['location', 'locationData', 'video']))
      const isRecurringDateMoved = movesRecurringDate({changes, edited, values})
      const updates = {
        ...fields,
        ...(isRecurringDateMoved && changes.times && {regularTimes}),
        ...(isRecurringDateMoved && replacesPlace({changes, edited}) && {regularPlace}),
        ...imageField,
        ...notificationFields,
        lastUpdateTimestamp: now,
        lastUpdateUserId: userId,
      }
      // A retry with another notification mode is a new request: the first one may not have notified these
      // users.
      const updateRequestId = `${updateId}-${notificationMode}`
      const isStored = async () => {
        const {lastUpdateTimestamp, lastUpdateUserId} =
          (await EventsFirebase.readLatestEvent(eventId)) ?? {}
        return lastUpdateUserId === userId && lastUpdateTimestamp !== edited.lastUpdateTimestamp
      }
      try {
        await update({asRead, eventId, isDraft, requestId: updateRequestId, type: 'event', updates})
      } catch (error) {
        if (!(await succeededDespiteError(error, isStored))) throw error
      }
      return {eventId, leaveEditor: closeScreen}
    }
    const {data} = await FirebaseFunctionsCallable<string>({
      logger,
      name: 'events-createEvent',
      payload: {
        ...(asRead && {asRead}),
        event: {
          ...fields,
          ...imageField,
          ...notificationFields,
          communityId,
          createdAt: now,
          source: 'app',
          ...(edited ? {eventId: edited.eventId} : {ownerId: userId}),
          ...(sourceId && {duplicateFromEventId: sourceId}),
        },
        eventType: isLive ? 'live' : 'draft',
        isDraft: edited?.isDraft ?? false,
        requestId,
      },
    })
    const eventId = data ?? ''
    const types = Object.values(values.registrationTypes)
    const properties = {
      collaborators: Object.keys(values.collaborators).length,
      eventId,
      imageSrcType,
      isPaidEvent: IsPaidEvent(values),
      isStandalone: communityId === '',
      registrationTypes: types.length,
      registrationTypesAllowGuests: types.some(({guestSettings}) => guestSettings),
    }
    if (isLive) {
      void dispatch(IncrementUserInteraction('Events_Create'))
      logger.logEvent(AnalyticsEvent.EVENTS_CREATE, {
        ...properties,
        duplicating: sourceId !== '',
        notificationMode,
      })
    } else logger.logEvent(AnalyticsEvent.Events_Draft_Create, properties)
    return {eventId, leaveEditor: openSavedEvent({communityId, eventId})}
  }
}
