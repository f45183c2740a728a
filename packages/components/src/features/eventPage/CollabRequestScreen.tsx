import {useNavigation, useRoute} from '@react-navigation/native'
import {useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {ActiveEventContextProvider} from '@/features/events/activeEvent/ActiveEventContextProvider'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {EventCollaboratorStatus} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useReadInboxNotificationMutation} from '@/model/notifications/inbox/useReadInboxNotificationMutation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EventDetails} from './details/EventDetails'
import {SkeletonEventDetails} from './details/SkeletonEventDetails'
import {EventPageHeader, MissingEvent} from './EventScreen'

/** A request to a group to co-host another group's event. Its admins accept or decline here. */
export function CollabRequestScreen() {
  const {communityId, eventId} = useRoute<RouteOf<'CollabRequestScreen'>>().params
  return (
    <CommunityContextProvider communityId={communityId}>
      {/* Until they accept, the group's admins see the event like anybody outside the hosting group. */}
      <ActiveEventContextProvider eventId={eventId} isForOutsiders>
        <CollabRequest communityId={communityId} />
      </ActiveEventContextProvider>
    </CommunityContextProvider>
  )
}

function CollabRequest({communityId}: {communityId: string}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const {bottom} = useSafeAreaInsets()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {userId} = useEventViewer()
  const {mutate: markRead} = useReadInboxNotificationMutation({userId})
  const {t} = useTranslation()
  const [pendingResponse, setPendingResponse] = useState('')
  useEffect(() => {
    if (userId && eventId) markRead({notificationId: `collab_${eventId}`})
  }, [eventId, markRead, userId])

  const respond = async (name: 'events-collabAcceptInvite' | 'events-collabDeclineInvite') => {
    setPendingResponse(name)
    // Clears the error of the other answer.
    dispatchSnackbar({type: 'clearFailure'})
    try {
      const payload = {communityId, eventId}
      await FirebaseFunctionsCallable({logger, name, payload})
      // The user may have left the screen while the request was running.
      if (screen.isFocused()) {
        navigation.goToGroup_Events(communityId)
        if (name === 'events-collabAcceptInvite') {
          setTimeout(() => navigation.goToEvent({communityId, eventId}), 100)
        }
      }
    } catch (error) {
      logger.logError(error, 'answering a collaboration request', {communityId, eventId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    setPendingResponse('')
  }
  if (!event) return <MissingEvent eventId={eventId} loadingView={<SkeletonEventDetails />} />
  // Another admin may have answered the request, or the hosts may have withdrawn it.
  const isOpen =
    !event.canceled &&
    event.collaborators?.[communityId]?.status === EventCollaboratorStatus.INVITED
  return (
    <View style={SharedStyles.screenContainer}>
      <EventPageHeader event={event} hasMenu={false} />
      <View style={{flex: 1}}>
        {/* The public page names the event's group. */}
        <EventDetails context="public" disableRedirect />
      </View>
      <View style={[styles.bar, {paddingBottom: bottom}]}>
        <View style={styles.answer}>
          <ZorviTypography variant="title2-semibold">{t('events:collabRequest')}</ZorviTypography>
          {isOpen || pendingResponse !== '' ? (
            <>
              <NewZorviButton
                busy={pendingResponse === 'events-collabAcceptInvite'}
                disabled={pendingResponse !== ''}
                label={t('shared:accept')}
                onPress={() => void respond('events-collabAcceptInvite')}
                size="large"
                testID={TestId.EditEvent_Save}
              />
              <NewZorviButton
                busy={pendingResponse === 'events-collabDeclineInvite'}
                disabled={pendingResponse !== ''}
                label={t('shared:decline')}
                mode="outlined"
                onPress={() => void respond('events-collabDeclineInvite')}
                size="large"
                testID={TestId.EditEvent_Save}
              />
            </>
          ) : (
            <ZorviTypography>{t('events:collabRequestClosed')}</ZorviTypography>
          )}
        </View>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  answer: {
    alignSelf: 'center',
    gap: 12,
    maxWidth: StyleConstants.COLUMN,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  bar: {borderTopColor: NewPalette.grey[200], borderTopWidth: 1},
})
