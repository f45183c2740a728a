import {useEffect, useEffectEvent} from 'react'
import {usePersonalInviteQuery} from '@/model/invites/usePersonalInviteQuery'
import {useTranslation} from '@/translations/useTranslation'
import {type CelebrationProps, GroupCelebration} from './GroupCelebration'

export function PersonalInviteModal({
  inviteId,
  ...celebration
}: CelebrationProps & {inviteId: string}) {
  const {t} = useTranslation()
  const {data: invite} = usePersonalInviteQuery(inviteId)
  // One to an event waits among the events.
  const isToGroup = invite === undefined || Boolean(invite?.communityId)
  const pass = useEffectEvent(celebration.onClosed)
  useEffect(() => {
    if (!isToGroup) pass()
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
