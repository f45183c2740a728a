import {useQuery} from '@tanstack/react-query'
import {WelcomeMessageFirebase} from './WelcomeMessageFirebase'

const HOUR = 3_600_000

export const WelcomeMessageQueryKey = (communityId: string) =>
  ['welcomeMessages', communityId] as const

export const useWelcomeMessageQuery = (communityId: string) =>
  useQuery({
    enabled: communityId !== '',
    gcTime: 7 * 24 * HOUR,
    queryFn: () => WelcomeMessageFirebase.Fetch(communityId),
    queryKey: WelcomeMessageQueryKey(communityId),
    staleTime: HOUR,
  })
