import type {StyleProp, ViewStyle} from 'react-native'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {BadgeInfoModal} from './BadgeInfoModal'
import {BadgesApi} from './BadgesApi'
import {BigBadge} from './BigBadge'
import {type CommunityBadgeRecord, CommunityBadgeType} from './communityBadges'
import {usePrimaryMembershipBadge} from './usePrimaryMembershipBadge'

type PrimaryMembershipBadgeProps = {
  communityId: string
  context: string
  /** Opens the badge's details when pressed. */
  interactive?: boolean
  size?: number
  style?: StyleProp<ViewStyle>
}

/** The badge of a group's paid membership, with the group's icon as a fallback. */
export function PrimaryMembershipBadge({
  communityId,
  context,
  interactive = false,
  size,
  style,
}: PrimaryMembershipBadgeProps) {
  const {data: badges, isLoading} = BadgesApi.useCommunityBadges(communityId)
  const badgeId = usePrimaryMembershipBadge(communityId)
  const iconUrl = useCommunityProfile(communityId)?.iconUrl
  const [isInfoVisible, showInfo, hideInfo] = useZorviDialogState()
  if (isLoading) return <Spinner color={NewPalette.fg} size="large" />

  const fallbackBadge: CommunityBadgeRecord = {
    color: NewPalette.fg,
    type: CommunityBadgeType.MembershipTier,
    ...(iconUrl ? {iconUrl} : {emoji: '⭐️'}),
  }
  const badge = badges?.[badgeId] ?? fallbackBadge
  return (
    <>
      <BigBadge
        badge={badge}
        context={context}
        onPress={interactive ? showInfo : undefined}
        size={size}
        style={style}
      />
      {interactive && (
        <BadgeInfoModal
          badge={badge}
          communityId={communityId}
          onDismiss={hideInfo}
          visible={isInfoVisible}
        />
      )}
    </>
  )
}
