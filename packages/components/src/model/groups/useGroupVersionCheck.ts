import {useEffect} from 'react'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import type {CommunityState} from './useCommunityStateQuery'

type GroupPart = keyof NonNullable<CommunityState['minCodeVersions']>

/**
 * Opens the upgrade prompt if a part of the group needs a newer app version. Checks whenever the state was
 * fetched.
 */
export const useGroupVersionCheck = (part: GroupPart, state: CommunityState | null | undefined) => {
  const checkVersion = useMinCodeVersion()
  useEffect(() => void checkVersion(state?.minCodeVersions?.[part]), [checkVersion, part, state])
}
