import {useSelector} from 'react-redux'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'

/** Whether the person may know how often others come. */
export const useMayReadCheckIns = (communityId: string) => {
  const isStaff = useSelector(selectIsZorviAdmin)
  return useHasRolePermission({communityId, permission: 'checkInsRead'}) || isStaff
}
