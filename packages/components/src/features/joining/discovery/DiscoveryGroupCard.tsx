import {type StyleProp, View, type ViewStyle} from 'react-native'
import type {DiscoveryFeedContact} from '@/model/groups/discovery/useDiscoveryFeedQuery'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {SkeletonSquircle, SkeletonText} from '@/ui/skeletons/skeletons'
import {ContactConnections} from './ContactConnections'
import {DiscoveryStyles} from './DiscoveryStyles'
import {GroupCardRow, groupCardStyles, pictureSize} from './GroupCardRow'
import {useGroupCardPress} from './useGroupCardPress'

type DiscoveryGroupCardProps = {
  communityId: string
  communityProfile?: Pick<
    CommunityProfileRecord,
    'communityName' | 'description' | 'heroImageUrl'
  > | null
  contacts?: readonly DiscoveryFeedContact[]
  onPress?: (communityId: string) => void
  style?: StyleProp<ViewStyle>
}

/** Loads the group's profile unless the caller passes one. `null` shows a placeholder. */
export function DiscoveryGroupCard({communityProfile, ...card}: DiscoveryGroupCardProps) {
  const storedProfile = useCommunityProfile(card.communityId)
  return (
    <PureDiscoveryGroupCard
      {...card}
      communityProfile={communityProfile === undefined ? storedProfile : communityProfile}
    />
  )
}

export function PureDiscoveryGroupCard({
  communityId,
  communityProfile,
  contacts = [],
  onPress,
  style,
}: DiscoveryGroupCardProps) {
  const handlePress = useGroupCardPress(communityId, onPress, {
    mode: 'social',
    numSocialConnections: contacts.length,
  })
  return (
    <ZorviCard onPress={handlePress} style={[groupCardStyles.card, style]}>
      {communityProfile ? (
        <GroupCardRow
          description={(communityProfile.description ?? '').replaceAll(/\r?\n/g, ' ')}
          descriptionLines={4}
          heroImageUrl={communityProfile.heroImageUrl}
          name={communityProfile.communityName ?? ''}
        />
      ) : (
        <View style={groupCardStyles.row}>
          <View style={[groupCardStyles.texts, {gap: 6}]}>
            <SkeletonText height={24} />
            <SkeletonText height={18} />
            <SkeletonText height={18} width="75%" />
          </View>
          <SkeletonSquircle size={pictureSize} style={{borderRadius: StyleConstants.ROUNDNESS}} />
        </View>
      )}
      <ContactConnections contacts={contacts} />
    </ZorviCard>
  )
}

export function SkeletonGroupCard() {
  return <PureDiscoveryGroupCard communityId="" />
}

export function SkeletonGroupCards() {
  return (
    <>
      <SlowLoadingNote />
      {[1, 2, 3].map(row => (
        <View key={row} style={DiscoveryStyles.row}>
          <SkeletonGroupCard />
        </View>
      ))}
    </>
  )
}
