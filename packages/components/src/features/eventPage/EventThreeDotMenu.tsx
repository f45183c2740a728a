import {useNavigation} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import Ban from 'lucide-react-native/icons/ban'
import CalendarPlus from 'lucide-react-native/icons/calendar-plus'
import CalendarX from 'lucide-react-native/icons/calendar-x'
import FileSpreadsheet from 'lucide-react-native/icons/file-spreadsheet'
import Pencil from 'lucide-react-native/icons/pencil'
import Timer from 'lucide-react-native/icons/timer'
import {useContext, useState} from 'react'
import {useSelector} from 'react-redux'
import {useHandleExportError} from '@/features/auth/emailVerification/useHandleExportError'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserEmail} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import type {EventRecord} from '@/model/events/eventRecords'
import {FirebaseRemoveEvent} from '@/model/events/EventsFirebase'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {InvalidateEventLists} from '@/model/events/queries/invalidateEvents'
import {useUpdateEventMutation} from '@/model/events/queries/useUpdateEventMutation'
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {HasEventEnded} from '@/model/events/rules/eventTimes'
import {useClock} from '@/model/time/useClock'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {TranslationEngine} from '@/translations/TranslationEngine'
import {isJapanese} from '@/translations/isJapanese'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {DeleteDialog} from '@/ui/overlays/dialogs/DeleteDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ThreeDotMenu} from '@/ui/overlays/menus/ThreeDotMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'

/** Menu for hosts and admins: edit, duplicate, cancel, delete and export. */
export function EventThreeDotMenu() {
  const [{event}] = useContext(ActiveEventContext)
  return event ? <EventMenu event={event} /> : null
}

const useMenuPermissions = (event: EventRecord) => {
  const {communityState, isEventAdmin, userId} = useEventViewer()
  const isOwner = event.ownerId === userId
  const permissions = communityState?.rolePermissions ?? {}
  const isPersonal = !event.communityId
  return {
    isHostGroupAdmin: isPersonal ? isOwner : permissions.admin === true,
    hasEventCreatePermissions: isPersonal
      ? isOwner
      : !!(permissions.admin || permissions.eventsCreate),
    hasEventEditPermissions: isEventAdmin,
  }
}

const useExportAttendees = (eventId: string) => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const handleExportError = useHandleExportError()
  const email = useSelector(selectActiveUserEmail)
  const {t} = useTranslation()
  return async () => {
    if (!email) {
      showSnackbar({text: t('export:noEmail'), variant: 'danger'})
      return
    }
    showSnackbar({
      Icon: Timer,
      header: t('export:inProgress'),
      text: t('export:checkEmail', {email}),
    })
    try {
      await FirebaseFunctionsCallable({
        logger,
        name: 'events-exportAttendeeData',
        payload: {eventId, locale: TranslationEngine.language},
      })
    } catch (error) {
      await handleExportError(error, 'exporting attendance csv', {eventId})
    }
  }
}

function EventMenu({event}: {event: EventRecord}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {isHostGroupAdmin, hasEventCreatePermissions, hasEventEditPermissions} =
    useMenuPermissions(event)
  const {canceled = false, communityId = '', eventId = '', image, timestamp = 0} = event
  const exportData = useExportAttendees(eventId)
  const hasStarted = useClock(now => now > timestamp)
  const {t} = useTranslation()
  const [isCanceling, askToCancel, closeCancel] = useZorviDialogState()
  const [isDeleting, askToDelete, closeDelete] = useZorviDialogState()
  const linkParams = {communityId, eventId}
  return (
    <>
      <ThreeDotMenu
        Icon={Pencil}
        backgroundColor={image ? '#0003' : undefined}
        color={image ? NewPalette.white : NewPalette.fg}
        items={[
          {
            Icon: Pencil,
            hidden: !hasEventEditPermissions || canceled,
            key: 'edit',
            label: t('events:edit'),
            onPress: () => {
              logger.logEvent(AnalyticsEvent.Events_Edit, {eventId})
              navigation.goToEvent_Edit(linkParams)
            },
            subLabel: t('shared:adminAndHostOnly'),
            testID: TestId.Event_Menu_Edit,
          },
          {
            Icon: CalendarPlus,
            hidden: !hasEventEditPermissions || !hasEventCreatePermissions,
            key: 'duplicate',
            label: t('events:duplicate'),
            onPress: () => {
              logger.logEvent(AnalyticsEvent.Events_Duplicate, {eventId})
              navigation.goToEvent_Duplicate(linkParams)
            },
            testID: TestId.Event_Menu_Duplicate,
          },
          {
            Icon: Ban,
            hidden: !hasEventEditPermissions || canceled || hasStarted,
            key: 'cancel',
            label: t('events:cancel'),
            onPress: askToCancel,
            subLabel: t('events:markAsCancelled'),
            testID: TestId.Event_Menu_Cancel,
          },
          {
            Icon: CalendarX,
            hidden: !hasEventEditPermissions,
            key: 'delete',
            label: t('events:delete'),
            onPress: askToDelete,
            subLabel: t('events:deletePermanently'),
            testID: TestId.Event_Menu_Delete,
          },
          {
            Icon: FileSpreadsheet,
            hidden: !isHostGroupAdmin,
            key: 'export',
            label: t('export:exportAttendeeData'),
            onPress: () => void exportData(),
            subLabel: [t('export:csvWillBeEmailed'), t('shared:adminOnly')].join(
              isJapanese() ? '・' : ' ',
            ),
          },
        ].filter(({hidden}) => !hidden)}
        testID={TestId.Event_Menu}
        title={t('events:options')}
      />
      <CancelEventDialog event={event} onDismiss={closeCancel} visible={isCanceling} />
      <DeleteEventDialog event={event} onDismiss={closeDelete} visible={isDeleting} />
    </>
  )
}

/**
 * The next date is only created after the current one, so canceling or deleting an event ends its repetition.
 */
const addRepetitionWarning = ({recurrenceInterval}: EventRecord, body: string, warning: string) =>
  recurrenceInterval ? `${body}\n\n${warning}` : body

type EventDialogProps = {event: EventRecord; onDismiss: () => void; visible: boolean}

function CancelEventDialog({event, onDismiss, visible}: EventDialogProps) {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {eventId = ''} = event
  const {isPending, mutateAsync} = useUpdateEventMutation(event.communityId ?? '')
  const {t} = useTranslation()
  const cancel = async () => {
    logger.logEvent(AnalyticsEvent.EVENTS_CANCEL, {eventId})
    try {
      await mutateAsync({eventId, type: 'event', updates: {canceled: true}})
      onDismiss()
    } catch (error) {
      logger.logError(error, 'canceling event', {eventId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
  }
  return (
    <DeleteDialog
      body={addRepetitionWarning(event, t('events:cancelNotice'), t('events:endsRepetition'))}
      isBusy={isPending}
      label={t('events:cancel')}
      onConfirm={() => void cancel()}
      onDismiss={onDismiss}
      testID={TestId.Event_Menu_CancelConfirm}
      title={t('events:cancel')}
      visible={visible}
    />
  )
}

function DeleteEventDialog({event, onDismiss, visible}: EventDialogProps) {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  const showSnackbar = useShowSnackbar()
  const {userId} = useEventViewer()
  const {communityId = '', eventId = ''} = event
  const {t} = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const hasEnded = useClock(now => HasEventEnded(event, now))
  const keepsPayments = hasEnded && !event.canceled && IsPaidEvent(event)
  const body = addRepetitionWarning(event, t('events:deleteWarning'), t('events:endsRepetition'))
  const remove = async () => {
    logger.logEvent(AnalyticsEvent.EVENTS_DELETE, {eventId})
    setIsBusy(true)
    try {
      await dispatch(FirebaseRemoveEvent({communityId, eventId, logger, userId}))
      InvalidateEventLists(client, communityId)
      // The user may have left the screen while the request was running.
      if (!screen.isFocused()) return
      if (communityId) navigation.goToGroup_Events(communityId)
      else navigation.goToMyEventsScreen()
    } catch (error) {
      logger.logError(error, 'deleting event', {eventId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    setIsBusy(false)
  }
  return (
    <DeleteDialog
      body={keepsPayments ? `${body}\n\n${t('events:deleteWithoutRefund')}` : body}
      isBusy={isBusy}
      label={t('shared:delete')}
      onConfirm={() => void remove()}
      onDismiss={onDismiss}
      testID={TestId.Event_Menu_DeleteConfirm}
      title={t('events:deleteOrNot')}
      visible={visible}
    />
  )
}
