import {useSelector} from 'react-redux'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectCommunityProspects,
} from '@/model/groups/communitiesSelectors'
import {CommunityProspectStatus} from '@/model/groups/communityRecords'
import {t} from '@/translations/translate'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {NewPalette} from '@/ui/look/palette'

/** The status of a request to join the active group: "new" or "pending". */
export function ProspectiveMemberBadge({isNew = false, userId}: {isNew?: boolean; userId: string}) {
  const isPending = useSelector(
    (state: CommunitiesRootState) =>
      selectCommunityProspects(state)[selectActiveCommunityId(state)]?.[userId]?.status ===
      CommunityProspectStatus.PENDING,
  )
  if (isNew) return <GreenBadge size="tiny" value={t('members:new')} />
  if (!isPending) return null
  return (
    <GreenBadge
      backgroundColor={NewPalette.grey[100]}
      color={NewPalette.grey[500]}
      size="tiny"
      value={t('members:pending')}
    />
  )
}
