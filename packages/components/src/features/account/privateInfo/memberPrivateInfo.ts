import {useQuery} from '@tanstack/react-query'
import {databasePath} from '../../data/databasePath'
import {MINUTE} from '../../data/durations'
import {FirebaseDatabase} from '../../data/FirebaseDatabase'

/** What a member tells a group's leaders alone. */
export type MemberPrivateInfo = {
  addressCity?: string
  addressLine1?: string
  addressLine2?: string
  addressState?: string
  addressZip?: string
  birthDate?: string
  /** Answers to the group's own questions, by the question's id. */
  customResponses?: Record<string, string>
  emergencyContactName?: string
  emergencyContactPhoneNumber?: string
  emergencyContactRelationship?: string
  gender?: string
  ghin?: string
  phoneNumber?: string
}

export const GenderOptions = [
  {key: 'male', label: 'Male'},
  {key: 'female', label: 'Female'},
  {key: 'nonBinary', label: 'Non-binary'},
  {key: 'decline', label: 'Prefer not to say'},
] as const

export const PrivateInfoQueryKey = (communityId: string, userId: string) =>
  ['communityMemberPrivateInfo', communityId, userId] as const

/** Null where the member has told nothing. Only the member and the group's admins may ask. */
export const usePrivateInfoQuery = (communityId: string, userId: string) =>
  useQuery({
    enabled: communityId !== '' && userId !== '',
    gcTime: 10 * MINUTE,
    queryFn: async () => {
      const snapshot = await FirebaseDatabase()
        .ref(databasePath`/communityMemberPrivateInfo/${communityId}/${userId}`)
        .once('value')
      return snapshot.val<MemberPrivateInfo>()
    },
    queryKey: PrivateInfoQueryKey(communityId, userId),
    staleTime: 10 * MINUTE,
  })
