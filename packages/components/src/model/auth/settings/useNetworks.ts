import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {UserSettingsFirebase} from './UserSettingsFirebase'
import {selectAllNetworkIds, selectAllNetworks} from './userSettingsSelectors'

/**
 * The signed-in user's networks by id. A network is a set of groups that share pages and benefits.
 */
export const useNetworks = () => {
  const dispatch = useAppDispatch()
  const networkIds = useSelector(selectAllNetworkIds)
  useEffect(() => {
    for (const id of networkIds) dispatch(UserSettingsFirebase.AttachListenerForNetwork(id))
  }, [dispatch, networkIds])
  return useSelector(selectAllNetworks)
}
