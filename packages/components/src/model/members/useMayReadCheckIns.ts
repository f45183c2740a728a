import {useSelector} from 'react-redux'
import {selectIsZorviAdmin} from '../store/uiSelectors'
import {useHasRolePermission} from '../roles/useHasRolePermission'

export const useMayReadCheckIns = (communityId: string) => {
  const isStaff = useSelector(selectIsZorviAdmin)
  return useHasRolePermission({communityId, permission: 'checkInsRead'}) || isStaff
}
