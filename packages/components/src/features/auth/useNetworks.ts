import {useEffect} from 'react'
import {useSelector} from 'react-redux'
import {useAppDispatch} from '../store/useAppDispatch'
import {UserSettingsFirebase} from './UserSettingsFirebase'
import type {UserSettingsRootState} from './userSettingsSelectors'
import type {NetworkRecord} from './userSettingsRecord'

const noIds: readonly string[] = []
const noNetworks: Readonly<Record<string, NetworkRecord>> = {}

const selectAllNetworkIds = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_NETWORK_IDS ?? noIds
const selectAllNetworks = ({userSettings}: UserSettingsRootState) =>
  userSettings.FIELD_NETWORKS ?? noNetworks

/** The signed-in person's networks, by id: sets of groups that share pages and benefits. */
export const useNetworks = () => {
  const dispatch = useAppDispatch()
  const networkIds = useSelector(selectAllNetworkIds)
  useEffect(() => {
    for (const id of networkIds) dispatch(UserSettingsFirebase.AttachListenerForNetwork(id))
  }, [dispatch, networkIds])
  return useSelector(selectAllNetworks)
}
