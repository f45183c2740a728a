import {useEffect} from 'react'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import type {CommunityState} from './useCommunityStateQuery'

type GroupPart = keyof NonNullable<CommunityState['minCodeVersions']>

/** Asks for an update where a part of the group needs newer code; anew whenever its state arrives. */
export const useGroupVersionCheck = (part: GroupPart, state: CommunityState | null | undefined) => {
  const checkVersion = useMinCodeVersion()
  useEffect(() => void checkVersion(state?.minCodeVersions?.[part]), [checkVersion, part, state])
}
