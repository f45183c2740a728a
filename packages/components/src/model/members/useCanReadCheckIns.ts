import {useSelector} from 'react-redux'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'

/** Whether the user may see how often other members attend events. */
export const useCanReadCheckIns = (communityId: string) => {
  const isStaff = useSelector(selectIsZorviAdmin)
  return useHasRolePermission({communityId, permission: 'checkInsRead'}) || isStaff
}
