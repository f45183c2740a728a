import type {ReactNode} from 'react'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {SquircleListItem} from '@/ui/cards/SquircleListItem'

type GroupListItemProps = {
  Right?: ReactNode
  communityProfile: CommunityProfileRecord | null
  onPress?: (communityId: string) => void
}

export function GroupListItem({Right, communityProfile, onPress}: GroupListItemProps) {
  if (!communityProfile) return null
  const {communityId = '', communityName = '', iconUrl = ''} = communityProfile
  return (
    <SquircleListItem
      imageUri={iconUrl}
      label={communityName}
      onPress={onPress && (() => onPress(communityId))}
      tools={Right}
    />
  )
}
