import {useTranslation} from '../../../translations/useTranslation'
import {usePersonalInviteQuery} from '../../invites/usePersonalInviteQuery'
import {type CelebrationProps, GroupCelebration} from './GroupCelebration'

export function PersonalInviteModal({
  inviteId,
  ...celebration
}: CelebrationProps & {inviteId: string}) {
  const {t} = useTranslation()
  const {data: invite} = usePersonalInviteQuery(inviteId)
  return (
    <GroupCelebration
      {...celebration}
      buttonLabel={t('groupDiscovery:celebration.viewInvitation')}
      communityId={invite?.communityId ?? ''}
      textKey="groupDiscovery:celebration.invited"
    />
  )
}
