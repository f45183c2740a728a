import {useEffect, useEffectEvent} from 'react'
import {useMarkInviteCelebrated} from '@/model/invites/shownInvites'
import {usePersonalInviteQuery} from '@/model/invites/usePersonalInviteQuery'
import {useTranslation} from '@/translations/useTranslation'
import {type CelebrationProps, GroupCelebration} from './GroupCelebration'

export function PersonalInviteModal({
  inviteId,
  ...celebration
}: CelebrationProps & {inviteId: string}) {
  const {t} = useTranslation()
  useMarkInviteCelebrated(celebration.visible)
  const {data: invite} = usePersonalInviteQuery(inviteId)
  // Event invitations are listed with the events instead.
  const isToGroup = invite === undefined || Boolean(invite?.communityId)
  const skip = useEffectEvent(celebration.onClosed)
  useEffect(() => {
    if (!isToGroup) skip()
  }, [isToGroup])
  return (
    <GroupCelebration
      {...celebration}
      buttonLabel={t('groupDiscovery:celebration.viewInvitation')}
      communityId={invite?.communityId ?? ''}
      textKey="groupDiscovery:celebration.invited"
    />
  )
}
