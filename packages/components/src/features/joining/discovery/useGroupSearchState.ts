import {useQuery} from '@tanstack/react-query'
import {useMemo} from 'react'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {readWhileConnected} from '@/model/data/database/writeWhileConnected'
import {
  buildSearchIndex,
  type CommunitySearchIndexEntry,
  type GroupSearchIndex,
  searchIndex,
} from '@/model/groups/discovery/groupSearchIndex'
import {DAY, MINUTE} from '@/model/time/durations'
import {useDebouncedText} from '@/ui/inputs/useDebouncedText'

const TYPING_PAUSE = 100

/** Loads the whole index once. It is searched on the device, so typing never waits for the network. */
const readSearchIndex = async (): Promise<GroupSearchIndex> => {
  const snapshot = await readWhileConnected(() =>
    FirebaseDatabase().ref('communitySearchIndex').once('value'),
  )
  return buildSearchIndex(snapshot.val<Record<string, CommunitySearchIndexEntry>>() ?? {})
}

type GroupSearch = {
  /** Not used yet. */
  context?: string
  /** Whether to load the index. */
  enabled: boolean
  filterText: string
}

/** Searches public groups by name. `searchResults` is null without a text, and while the index loads. */
export const useGroupSearchState = ({enabled, filterText}: GroupSearch) => {
  const {data, isError, refetch} = useQuery({
    enabled,
    gcTime: 7 * DAY,
    // Fails while offline instead of pausing, so that the user sees an error.
    networkMode: 'always',
    queryFn: readSearchIndex,
    queryKey: ['communitySearchIndex'],
    refetchOnReconnect: true,
    retry: false,
    staleTime: 10 * MINUTE,
  })
  const text = useDebouncedText(filterText, TYPING_PAUSE)
  const searchResults = useMemo(() => (text && data ? searchIndex(data, text) : null), [data, text])
  return {isError: isError && !data, retry: refetch, searchedText: text, searchResults}
}
