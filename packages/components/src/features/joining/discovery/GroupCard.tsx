import {memo} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import type {GroupSearchResult} from '@/model/groups/discovery/groupSearchIndex'
import {t} from '@/translations/translate'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {GroupCardRow, groupCardStyles} from './GroupCardRow'
import {useGroupCardPress} from './useGroupCardPress'

export const GroupCardUiType = {
  DISCOVER: 0,
  DISCOVER_PLACEHOLDER: 1,
  /** Without the description. */
  PROSPECTIVE: 2,
  SEARCH_RESULT: 3,
} as const

type GroupCardProps = {
  community: Partial<
    Pick<GroupSearchResult, 'communityId' | 'communityName' | 'description' | 'heroImageUrl'>
  >
  onPress?: (communityId: string) => void
  style?: StyleProp<ViewStyle>
  uiType?: (typeof GroupCardUiType)[keyof typeof GroupCardUiType]
}

/** A group in search results. */
export const GroupCard = memo(function GroupCard({
  community: {communityId = '', communityName, description = '', heroImageUrl},
  onPress,
  style,
  uiType = GroupCardUiType.DISCOVER,
}: GroupCardProps) {
  const handlePress = useGroupCardPress(communityId, onPress, {discoveryMode: 'search'})
  return (
    <ZorviCard onPress={handlePress} style={[groupCardStyles.card, style]}>
      <GroupCardRow
        description={uiType === GroupCardUiType.PROSPECTIVE ? '' : description}
        descriptionLines={3}
        heroImageUrl={heroImageUrl}
        name={communityName || t('events:unnamedGroup')}
      />
    </ZorviCard>
  )
})
