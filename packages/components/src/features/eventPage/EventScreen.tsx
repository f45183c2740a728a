import {useNavigation, useRoute} from '@react-navigation/native'
import {type ReactNode, useContext} from 'react'
import {View} from 'react-native'
import {ActiveEventContextProvider} from '@/features/events/activeEvent/ActiveEventContextProvider'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {PaywallContextualMenu} from '@/features/payments/paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {useScreenPerformance} from '@/model/analytics/useScreenPerformance'
import {isLoadingOrPaused} from '@/model/data/calls/queryStatus'
import type {EventRecord} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventCover} from '@/model/events/openEvent/useEventCover'
import {explainGoneEvent, isEventGone, useEventQuery} from '@/model/events/queries/useEventQuery'
import {usePersonalInviteQuery} from '@/model/invites/usePersonalInviteQuery'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {NotificationPermissionsPrompt} from '@/model/notifications/prompts/NotificationPermissionsPrompt'
import {useNotificationPrompt} from '@/model/notifications/prompts/useNotificationPrompt'
import {useTranslation} from '@/translations/useTranslation'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {BackButton} from '@/ui/layout/header/BackButton'
import {useIsCoverScrolledAway} from '@/ui/layout/header/CoverFrame'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {useLightStatusBar} from '@/ui/layout/header/statusBar'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {EventDetails} from './details/EventDetails'
import {SkeletonEventDetails} from './details/SkeletonEventDetails'
import {DraftBar} from './DraftBar'
import {EventAction} from './EventAction'
import {EventThreeDotMenu} from './EventThreeDotMenu'

const buttonColorOnCover = '#0003'

/** The event page inside the app, with the menu for hosts. */
export function EventScreen() {
  const {communityId = '', eventId} = useRoute<RouteOf<'EventScreen'>>().params
  return (
    <CommunityContextProvider communityId={communityId}>
      <PaywallVisibilityContextProvider>
        <ActiveEventContextProvider eventId={eventId}>
          <EventPage key={eventId} />
          <PaywallContextualMenu communityId={communityId} />
        </ActiveEventContextProvider>
      </PaywallVisibilityContextProvider>
    </CommunityContextProvider>
  )
}

type EventPageHeaderProps = {
  event: EventRecord
  hasMenu: boolean
  /** The page for users outside the event's group. */
  isPublic?: boolean
}

/** Transparent on top of the cover, if there is one. */
export function EventPageHeader({event, hasMenu, isPublic = false}: EventPageHeaderProps) {
  const {t} = useTranslation()
  const isCoverPassed = useIsCoverScrolledAway()
  const {matchXs} = useContentDimensions()
  const hasNoCover = useEventCover(event) === null
  useLightStatusBar(matchXs && !hasNoCover && !isCoverPassed)
  const buttonOnCover = isPublic
    ? {backgroundColor: NewPalette.bg}
    : {backgroundColor: buttonColorOnCover, color: NewPalette.white}
  return (
    <>
      <MobileHeader
        left={<BackButton {...(!hasNoCover && buttonOnCover)} testID={TestId.Event_Back} />}
        maxWidth={StyleConstants.COLUMN}
        right={hasMenu && <EventThreeDotMenu />}
        title={hasNoCover ? t('events:details') : ''}
        transparent={!hasNoCover}
      />
    </>
  )
}

/** Shown while the event is loading, or if it can't be loaded, was deleted or is private. */
export function MissingEvent({
  eventId,
  loadingView = <LoadingScreen />,
}: {
  eventId: string
  loadingView?: ReactNode
}) {
  const query = useEventQuery(eventId)
  const {error, isFetching, refetch} = query
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader left={<BackButton testID={TestId.Event_Back} />} />
      {isLoadingOrPaused(query) ? (
        loadingView
      ) : error && !isEventGone(error) ? (
        <RetryNote isBusy={isFetching} onRetry={() => void refetch()} />
      ) : (
        <DeletedNote {...explainGoneEvent(error)} />
      )}
    </View>
  )
}

/**
 * Returns to the event's chat if the page was opened from there, instead of opening the chat a second time.
 */
const useReturnToChat = (eventId: string) => {
  const screen = useNavigation()
  return () => {
    const {index = 0, routes = []} = screen.getState() ?? {}
    const below: {threadId?: string} = {...routes[index - 1]?.params}
    if (below.threadId !== eventId) return false
    screen.goBack()
    return true
  }
}

function EventPage() {
  const navigation = useZorviNavigation()
  const {communityId, inviteId = ''} = useRoute<RouteOf<'EventScreen'>>().params
  const [{event, eventId, isDraft}] = useContext(ActiveEventContext)
  const returnToChat = useReturnToChat(eventId)
  usePersonalInviteQuery(inviteId)
  useScreenPerformance('EventScreen', event !== null)
  useNotificationPrompt(
    event && !isDraft ? NotificationPermissionsPrompt.EVENT_DETAILS_SCREEN : undefined,
  )
  if (!event) return <MissingEvent eventId={eventId} />
  const openChat = () => {
    if (returnToChat()) return
    navigation.goToEventChat({communityId: communityId || event.communityId, eventId})
  }
  return (
    <View style={SharedStyles.screenContainer}>
      <EventPageHeader event={event} hasMenu={!isDraft} />
      <View style={{flex: 1}}>
        <EventDetails onChatPress={isDraft ? undefined : openChat} />
      </View>
      {isDraft ? <DraftBar event={event} /> : <EventAction onChatPress={openChat} />}
    </View>
  )
}

/** The event page for users outside the event's group. */
export function PublicEventScreen() {
  const {eventId} = useRoute<RouteOf<'PublicEventScreen'>>().params
  return (
    <ActiveEventContextProvider eventId={eventId}>
      <PublicEventPage key={eventId} />
    </ActiveEventContextProvider>
  )
}

function PublicEventPage() {
  const navigation = useZorviNavigation()
  const route = useRoute<RouteOf<'PublicEventScreen'>>().params
  const {discoveryCommunityId = '', inviteId = ''} = route
  const [{event, eventId}] = useContext(ActiveEventContext)
  const invite = usePersonalInviteQuery(inviteId).data ?? null
  const returnToChat = useReturnToChat(eventId)
  if (!event) return <MissingEvent eventId={eventId} loadingView={<SkeletonEventDetails />} />
  const openChat = () => {
    if (!returnToChat()) navigation.goToDeepLink(ZorviLinks.Event_Chat('', eventId), {above: true})
  }
  return (
    <CommunityContextProvider communityId={discoveryCommunityId || (event.communityId ?? '')}>
      <PaywallVisibilityContextProvider>
        <View style={SharedStyles.screenContainer}>
          <EventPageHeader event={event} hasMenu={false} isPublic />
          <View style={{flex: 1}}>
            <EventDetails
              context="public"
              disableRedirect={route.redirect === '0'}
              isInvite={invite !== null}
              onChatPress={openChat}
            />
          </View>
          <EventAction context="publicEvent" invite={invite} onChatPress={openChat} />
        </View>
      </PaywallVisibilityContextProvider>
    </CommunityContextProvider>
  )
}
