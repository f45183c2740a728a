import {keepPreviousData, useInfiniteQuery} from '@tanstack/react-query'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {MINUTE} from '@/model/time/durations'

type Rendition = {height?: string; url?: string; width?: string}
export type Gif = {id?: string; images?: {fixed_height_small?: Rendition; original?: Rendition}}

const pageSize = 10

/** Loads GIFs page by page: search results, or trending GIFs without a search term. */
export const useGifs = (search: string) => {
  const {GIPHY_API_KEY, GIPHY_HOST} = useZorviConfig()
  const searchTerm = search.trim()
  const {data, fetchNextPage, isPending, isPlaceholderData} = useInfiniteQuery({
    getNextPageParam: (page: Gif[], pages) =>
      page.length < pageSize ? undefined : pages.length * pageSize,
    initialPageParam: 0,
    // Shows the previous results while loading.
    placeholderData: keepPreviousData,
    queryFn: async ({pageParam, signal}) => {
      const query = new URLSearchParams({
        api_key: GIPHY_API_KEY,
        ...(searchTerm && {q: searchTerm}),
        limit: String(pageSize),
        offset: String(pageParam),
      })
      const endpoint = searchTerm ? 'search' : 'trending'
      const response = await fetch(`${GIPHY_HOST}/v1/gifs/${endpoint}?${query}`, {signal})
      // Above GIPHY's rate limit, the response has no GIFs either.
      if (!response.ok) throw new Error(`GIPHY responded with status ${response.status}`)
      const {data: page} = (await response.json()) as {data?: unknown}
      return Array.isArray(page) ? (page as Gif[]) : []
    },
    queryKey: ['gifs', searchTerm],
    // The previous results stay until the search succeeds or changes.
    retry: true,
    staleTime: 5 * MINUTE,
  })
  return {
    gifs: data?.pages.flat() ?? [],
    hasFoundNothing:
      searchTerm !== '' && !isPending && !isPlaceholderData && !data?.pages[0]?.length,
    loadMore: () => void fetchNextPage({cancelRefetch: false}),
  }
}
