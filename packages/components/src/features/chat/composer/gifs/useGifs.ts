import {keepPreviousData, useInfiniteQuery} from '@tanstack/react-query'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {MINUTE} from '@/model/time/durations'

type Rendition = {height?: string; url?: string; width?: string}
export type Gif = {id?: string; images?: {fixed_height_small?: Rendition; original?: Rendition}}

const pageSize = 10

/** What is popular now, or what a search finds, page by page. */
export const useGifs = (search: string) => {
  const {GIPHY_API_KEY, GIPHY_HOST} = useZorviConfig()
  const wanted = search.trim()
  const {data, fetchNextPage, isPending, isPlaceholderData} = useInfiniteQuery({
    getNextPageParam: (page: Gif[], pages) =>
      page.length < pageSize ? undefined : pages.length * pageSize,
    initialPageParam: 0,
    // What was found before stays in view while somebody types on.
    placeholderData: keepPreviousData,
    queryFn: async ({pageParam, signal}) => {
      const query = new URLSearchParams({
        api_key: GIPHY_API_KEY,
        ...(wanted && {q: wanted}),
        limit: String(pageSize),
        offset: String(pageParam),
      })
      const kind = wanted ? 'search' : 'trending'
      const response = await fetch(`${GIPHY_HOST}/v1/gifs/${kind}?${query}`, {signal})
      const {data: page} = (await response.json()) as {data?: unknown}
      return Array.isArray(page) ? (page as Gif[]) : []
    },
    queryKey: ['gifs', wanted],
    staleTime: 5 * MINUTE,
  })
  return {
    gifs: data?.pages.flat() ?? [],
    hasFoundNothing: wanted !== '' && !isPending && !isPlaceholderData && !data?.pages[0]?.length,
    loadMore: () => void fetchNextPage({cancelRefetch: false}),
  }
}
