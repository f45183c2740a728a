import {useSelector} from 'react-redux'
import {selectIsZorviAdmin, selectIsZorviAdminLoading} from '@/model/store/uiSelectors'

/** Returns whether the user is a staff member of the product, and whether that is still loading. */
export const useZorviAdmin = () =>
  [useSelector(selectIsZorviAdmin), useSelector(selectIsZorviAdminLoading)] as const
