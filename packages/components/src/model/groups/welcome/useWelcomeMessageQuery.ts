import {useQuery} from '@tanstack/react-query'
import {HOUR, WEEK} from '@/model/time/durations'
import {WelcomeMessageFirebase} from './WelcomeMessageFirebase'

export const WelcomeMessageQueryKey = (communityId: string) =>
  ['welcomeMessages', communityId] as const

export const useWelcomeMessageQuery = (communityId: string) =>
  useQuery({
    enabled: communityId !== '',
    gcTime: WEEK,
    queryFn: () => WelcomeMessageFirebase.Fetch(communityId),
    queryKey: WelcomeMessageQueryKey(communityId),
    staleTime: HOUR,
  })
