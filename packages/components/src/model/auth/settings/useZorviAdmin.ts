import {useSelector} from 'react-redux'
import {selectIsZorviAdmin, selectIsZorviAdminLoading} from '@/model/store/uiSelectors'

/** Whether the person belongs to the product's own staff, and whether that is still being read. */
export const useZorviAdmin = () =>
  [useSelector(selectIsZorviAdmin), useSelector(selectIsZorviAdminLoading)] as const
