import Heart from 'lucide-react-native/icons/heart'
import Key from 'lucide-react-native/icons/key'
import {type ReactNode, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {type CommunitiesRootState, selectCommunityMember} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {BadgesApi} from './BadgesApi'
import {CommunityBadgeType} from './communityBadges'

/** The icon of the member's first membership-tier badge that has one. */
function PlanIcon({badgeIds, size}: {badgeIds: string[]; size: number}) {
  const {communityId} = useContext(CommunityContext)
  const {data: badges} = BadgesApi.useCommunityBadges(communityId)
  const iconUrl = badgeIds
    .map(badgeId => badges?.[badgeId])
    .find(badge => badge?.type === CommunityBadgeType.MembershipTier && badge.iconUrl)?.iconUrl
  if (!iconUrl) return null
  return (
    <Box>
      <ZorviImage
        resizeHeight={2 * size}
        resizeWidth={2 * size}
        style={{height: size, width: size}}
        uri={iconUrl}
      />
    </Box>
  )
}

/** Icons beside a name: leader, group rep, paid member. */
export function MiniBadges({size, userId}: {size: number; userId: string}) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const member = useSelector((state: CommunitiesRootState) =>
    selectCommunityMember(state, communityId, userId),
  )
  const badgeIds = Object.keys(member?.badges ?? {})
  // Until the members have loaded, the public group profile still lists leaders and reps.
  const {ambassadorUserIds = {}, leadUserIds = {}} = (!member && communityProfile) || {}
  const isLead = member?.isLead || userId in leadUserIds
  const isRep = member?.ambassadorStatus === 'active' || (!isLead && userId in ambassadorUserIds)
  if (!isLead && !isRep && badgeIds.length === 0) return null
  return (
    <View style={[styles.row, {height: size}]}>
      {isLead && (
        <Box>
          <Key color={NewPalette.fg} size={size} />
        </Box>
      )}
      {isRep && (
        <Box>
          <Heart color={NewPalette.fg} size={size} />
        </Box>
      )}
      {badgeIds.length > 0 && <PlanIcon badgeIds={badgeIds} size={size} />}
    </View>
  )
}

const Box = ({children}: {children: ReactNode}) => <View style={styles.box}>{children}</View>

const styles = StyleSheet.create({
  box: {
    ...ViewStyles.Row,
    borderRadius: 2,
    height: 16,
    justifyContent: 'center',
    marginHorizontal: 2,
    overflow: 'hidden',
    width: 16,
  },
  row: {...ViewStyles.Row, marginHorizontal: 4},
})
