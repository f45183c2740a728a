import ArrowDown01 from 'lucide-react-native/icons/arrow-down-0-1'
import Check from 'lucide-react-native/icons/check'
import {useContext, useEffect, useEffectEvent, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectAllUserProfiles} from '@/model/auth/profiles/userProfilesSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {FirebaseRemoveRsvp} from '@/model/events/EventsFirebase'
import {type EventsRootState, selectEventAttendance} from '@/model/events/eventsSelectors'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DeleteDialog} from '@/ui/overlays/dialogs/DeleteDialog'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'

type EventAttendeeMenuProps = {
  hasHostPermissions: boolean
  onDismiss: () => void
  rsvpCount: number
  /** Empty if no attendee is selected. */
  userId: string
}

/** Menu for an attendee. Hosts can also change the position on the waitlist and remove the RSVP. */
export function EventAttendeeMenu(props: EventAttendeeMenuProps) {
  const {hasHostPermissions, onDismiss, rsvpCount, userId} = props
  const navigation = useZorviNavigation()
  const [{event}] = useContext(ActiveEventContext)
  const fullName = useSelector(selectAllUserProfiles)[userId]?.fullName
  const {t} = useTranslation()
  const [movedId, setMovedId] = useState('')
  const [removedId, setRemovedId] = useState('')
  const canMove = hasHostPermissions && typeof event?.attendanceCapacity === 'number'
  const canRemove = hasHostPermissions && !event?.hostUserIds?.[userId]

  const openProfile = () =>
    navigation.goToUserProfile({contextCommunityId: event?.communityId, userId})
  const hasOnlyProfile = userId !== '' && !canMove && !canRemove
  const openProfileDirectly = useEffectEvent(() => {
    openProfile()
    onDismiss()
  })
  useEffect(() => {
    if (hasOnlyProfile) openProfileDirectly()
  }, [hasOnlyProfile])

  return (
    <>
      <ZorviListMenu
        items={[
          {
            icon: 'account',
            key: 'profile',
            label: t('eventAttendances:viewProfile'),
            onPress: openProfile,
            testID: TestId.Rsvp_ViewProfile,
          },
          {
            Icon: ArrowDown01,
            hidden: !canMove,
            key: 'move',
            label: t('eventAttendances:changePosition'),
            onPress: () => setMovedId(userId),
            subLabel: t('shared:adminAndHostOnly'),
            testID: TestId.Rsvp_Move,
          },
          {
            hidden: !canRemove,
            icon: 'delete',
            key: 'remove',
            label: t('eventAttendances:removeRsvp'),
            onPress: () => setRemovedId(userId),
            subLabel: t('shared:adminAndHostOnly'),
            testID: TestId.Rsvp_Remove,
          },
        ]}
        onDismiss={onDismiss}
        title={fullName || t('eventAttendances:rsvpMenu')}
        visible={userId !== '' && !hasOnlyProfile}
      />
      <PositionDialog
        // By the time the request ends, the dialog may be open for another attendee.
        onDismiss={() => setMovedId(current => (current === movedId ? '' : current))}
        rsvpCount={rsvpCount}
        userId={movedId}
      />
      <RemovalDialog
        onDismiss={() => setRemovedId(current => (current === removedId ? '' : current))}
        userId={removedId}
      />
    </>
  )
}

/** Runs an update of an attendee's RSVP. If it fails, the dialog stays open. */
const useAttendeeUpdate = (userId: string, onDone: () => void) => {
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [busyId, setBusyId] = useState('')
  const run = async (message: string, change: () => Promise<unknown>) => {
    setBusyId(userId)
    try {
      await change()
      onDone()
    } catch (error) {
      logger.logError(error, message)
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    setBusyId(current => (current === userId ? '' : current))
  }
  return {isBusy: userId !== '' && busyId === userId, run}
}

type DialogProps = {onDismiss: () => void; userId: string}

function PositionDialog({onDismiss, rsvpCount, userId}: DialogProps & {rsvpCount: number}) {
  const logger = useLoggingService()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  // Stored with the attendee's id: while one request is running, the user may open the dialog for another
  // attendee.
  const [typed, setTyped] = useState({text: '', userId})
  const text = typed.userId === userId ? typed.text : ''
  const close = () => {
    setTyped(current => (current.userId === userId ? {text: '', userId} : current))
    onDismiss()
  }
  const {isBusy, run} = useAttendeeUpdate(userId, close)
  useEffect(() => {
    if (userId) void WarmUpFunction('events-adjustWaitlist', logger)
  }, [logger, userId])
  const position = Number.parseInt(text.normalize('NFKC'), 10) || 0
  const move = () =>
    run('error adjusting waitlist', () =>
      FirebaseFunctionsCallable({
        logger,
        name: 'events-adjustWaitlist',
        payload: {
          communityId: (event?.schemaVersion ?? 1) === 1 ? event?.communityId : null,
          eventId,
          position,
          userId,
        },
      }),
    )
  return (
    <NewZorviDialog
      actions={null}
      body={t('eventAttendances:changePositionBody', {
        capacity: event?.attendanceCapacity ?? 0,
        count: rsvpCount,
      })}
      onDismiss={close}
      title={t('eventAttendances:changePosition')}
      visible={userId !== ''}
    >
      <MarkSending isSending={isBusy} />
      <View style={styles.position}>
        <View style={styles.field}>
          <NewZorviTextInput
            inputMode="numeric"
            label={t('eventAttendances:position')}
            onChangeText={next => setTyped({text: next, userId})}
            value={text}
          />
        </View>
        <ZorviIconButton
          Icon={Check}
          accessibilityLabel={t('shared:save')}
          busy={isBusy}
          onPress={() => {
            if (position > 0) void move()
          }}
          size={34}
          style={styles.save}
        />
      </View>
    </NewZorviDialog>
  )
}

function RemovalDialog({onDismiss, userId}: DialogProps) {
  const logger = useLoggingService()
  const [{eventId}] = useContext(ActiveEventContext)
  const fullName = useSelector(selectAllUserProfiles)[userId]?.fullName
  const timestampLastModified = useSelector(
    (state: EventsRootState) =>
      selectEventAttendance(state, eventId)?.[userId]?.timestampLastModified,
  )
  const {isBusy, run} = useAttendeeUpdate(userId, onDismiss)
  const {t} = useTranslation()
  useEffect(() => {
    if (userId) void WarmUpFunction('events-updateOneRsvp', logger)
  }, [logger, userId])
  const remove = () =>
    run('removing RSVP for event', async () => {
      await FirebaseRemoveRsvp(logger, {asRead: {timestampLastModified}, eventId, userId})
      logger.logEvent(AnalyticsEvent.Events_RemoveRsvp, {eventId, userId})
    })
  return (
    <DeleteDialog
      body={
        fullName
          ? t('eventAttendances:removeRsvpBody', {name: fullName})
          : t('eventAttendances:removeRsvpBodyUnnamed')
      }
      dismissLabel={t('shared:cancel')}
      isBusy={isBusy}
      label={t('eventAttendances:removeRsvp')}
      onConfirm={() => void remove()}
      onDismiss={onDismiss}
      testID={TestId.Rsvp_RemoveConfirm}
      title={t('eventAttendances:askingRemoveRsvp')}
      visible={userId !== ''}
    />
  )
}

const styles = StyleSheet.create({
  field: {width: 100},
  position: {alignItems: 'flex-end', flexDirection: 'row', gap: 12, marginTop: 12},
  // Centers the button beside the input, which has its label above.
  save: {marginBottom: 9},
})
