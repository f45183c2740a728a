import {useTranslation} from '@/translations/useTranslation'
import {type CelebrationProps, GroupCelebration} from './GroupCelebration'

export function RecentlyJoinedGroupModal(props: CelebrationProps & {communityId: string}) {
  const {t} = useTranslation()
  return (
    <GroupCelebration
      {...props}
      buttonLabel={t('groupDiscovery:goToGroup')}
      textKey="groupDiscovery:celebration.added"
    />
  )
}
