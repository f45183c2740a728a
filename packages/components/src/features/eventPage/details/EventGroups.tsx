import {useQueryClient} from '@tanstack/react-query'
import Clock from 'lucide-react-native/icons/clock'
import Users from 'lucide-react-native/icons/users'
import {memo, useContext, useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {HorizontalMembersList} from '@/features/members/rows/HorizontalMembersList'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {EventCollaboratorStatus} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {selectAllCommunityProfiles} from '@/model/groups/communitiesSelectors'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {useSurroundingGroupId} from '@/model/groups/useSurroundingGroupId'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {sortByName} from '@/translations/nameOrder'
import {useTranslation} from '@/translations/useTranslation'
import {Squircle} from '@/ui/cards/Squircle'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const minCountedHosts = 5

export function Hosts() {
  const navigation = useZorviNavigation()
  const [{event}] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  const userIds = Object.keys(event?.hostUserIds ?? {})
  if (event?.canceled || userIds.length === 0) return null
  const contextCommunityId = event?.communityId
  return (
    <View style={styles.strip}>
      <HorizontalMembersList
        bucketName="Hosts"
        communityId={contextCommunityId}
        compact
        disableNavigation
        fetchUserProfile
        label={
          userIds.length < minCountedHosts
            ? t('events:hosts')
            : t('events:rsvpHostsCount', {count: userIds.length})
        }
        loggingContext="eventDetails"
        onMemberPress={userId => navigation.goToUserProfile({contextCommunityId, userId})}
        userIds={userIds}
      />
    </View>
  )
}

const useProfiles = (communityIds: readonly string[]) => {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const ids = communityIds.join()
  useEffect(() => {
    // Delayed, so that the page loads first.
    const timer = setTimeout(() => {
      for (const id of ids.split(',')) {
        if (id) dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(id, client))
      }
    }, 1000)
    return () => clearTimeout(timer)
  }, [client, dispatch, ids])
  return useSelector(selectAllCommunityProfiles)
}

/** The co-hosting groups. Only the event's editors see groups that haven't accepted yet. */
export function EventCollaborators() {
  const [{event}] = useContext(ActiveEventContext)
  const {communityId, isEventAdmin, isMember} = useEventViewer()
  const surroundingId = useSurroundingGroupId()
  const collaborators = event?.collaborators ?? {}
  const profiles = useProfiles(Object.keys(collaborators))
  const {t} = useTranslation()
  const isPending = (id: string) => collaborators[id]?.status !== EventCollaboratorStatus.ACCEPTED
  const visible = Object.keys(collaborators)
    .filter(id => profiles[id] && collaborators[id]?.visible !== false)
    .filter(id => isEventAdmin || !isPending(id))
  const partners = sortByName(visible, id => profiles[id]?.communityName).toSorted(
    (one, other) => Number(isPending(one)) - Number(isPending(other)),
  )
  const shown = [communityId, ...partners].filter(
    id => profiles[id] && !(isMember && id === surroundingId),
  )
  if (partners.length === 0 || shown.length === 0) return null
  return (
    <View style={styles.section}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('shared:groups')}
      </ZorviTypography>
      {shown.map(id => (
        <MiniGroupCard
          communityId={id}
          communityProfile={profiles[id]}
          isPending={id !== communityId && isPending(id)}
          key={id}
          testID={`${TestId.Event_Collaborator}-${id}`}
        />
      ))}
    </View>
  )
}

type MiniGroupCardProps = {
  communityId: string
  communityProfile?: CommunityProfileRecord
  isPending?: boolean
  testID?: string
}

export const MiniGroupCard = memo(function MiniGroupCard(props: MiniGroupCardProps) {
  const {communityId, communityProfile = {}, isPending = false, testID} = props
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const [{isDraft}] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  // Publishing a draft sends the request.
  const pendingKey = isDraft ? 'events:requestedWhenPublished' : 'events:requestPending'
  const {communityName, heroImageUrl, iconUrl, metrics} = communityProfile
  const count = metrics?.countActiveMembers ?? 0
  return (
    <ZorviCard
      hideShadow
      onPress={() => {
        navigation.goToGroupPage(communityId, {push: true})
        logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_TAPPED, {context: 'eventPage'})
      }}
      style={styles.card}
      testID={testID}
    >
      {heroImageUrl ? (
        <ZorviImage resizeHeight={160} resizeWidth={160} style={styles.hero} uri={heroImageUrl} />
      ) : null}
      <View style={styles.texts}>
        <View style={styles.line}>
          {iconUrl ? <Squircle imageUri={iconUrl} size={24} /> : null}
          <ZorviTypography numberOfLines={1} style={styles.name} variant="body1-semibold">
            {communityName || t('events:unnamedGroup')}
          </ZorviTypography>
        </View>
        {isPending && <Fact Icon={Clock} text={t(pendingKey)} />}
        {count > 0 && <Fact Icon={Users} text={t('shared:memberCount', {count})} />}
      </View>
    </ZorviCard>
  )
})

function Fact({Icon, text}: {Icon: typeof Clock; text: string}) {
  return (
    <View style={styles.line}>
      <Icon color={NewPalette.grey[500]} size={16} />
      <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
        {text}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  card: {flexDirection: 'row', overflow: 'hidden'},
  hero: {height: 80, width: 80},
  line: {alignItems: 'center', flexDirection: 'row', gap: 8},
  name: {flexShrink: 1},
  section: {gap: 8},
  // The list scrolls across the full width and has its own padding.
  strip: {marginHorizontal: -StyleConstants.SPACING},
  texts: {
    flex: 1,
    gap: 4,
    justifyContent: 'center',
    minHeight: 80,
    padding: StyleConstants.SPACING,
  },
})
