import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {SquircleListItem} from '@/ui/cards/SquircleListItem'
import {TestId} from '@/ui/testIds/TestId'
import {GroupListItem} from './GroupListItem'
import {UserProfileLabel} from './UserProfileLabel'

type ProfileGroupsProps = {
  groups: readonly CommunityProfileRecord[]
  isSelf: boolean
  onNavigateToGroupPage: (communityId: string) => void
}

/** The groups that the user shows on their profile. */
export function ProfileGroups({groups, isSelf, onNavigateToGroupPage}: ProfileGroupsProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  if (groups.length === 0) return null

  const open = (communityId: string) => {
    onNavigateToGroupPage(communityId)
    setTimeout(
      () => logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_TAPPED, {context: 'userProfile'}),
      1000,
    )
  }
  return (
    <View style={styles.groups}>
      <UserProfileLabel label={t(isSelf ? 'groupDiscovery:myGroups' : 'groupDiscovery:groups')} />
      {groups.map(profile => (
        <GroupListItem communityProfile={profile} key={profile.communityId} onPress={open} />
      ))}
      {isSelf && (
        <SquircleListItem
          icon="plus"
          label={t('newGroup:createGroup')}
          onPress={() => navigation.goToNewGroupFlow('myProfile', logger)}
          testID={TestId.UserProfile_AddGroup}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({groups: {gap: 8}})
