import {useEffect, useEffectEvent, useRef} from 'react'
import {useCommunityEventsQuery} from '@/model/events/queries/useCommunityEventsQuery'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import type {EventListItem} from './buildEventList'
import type {useScrolledList} from './useScrolledList'

const firstEventId = (items: readonly EventListItem[]) => {
  const first = items.find(item => item.kind === 'event')
  return first?.kind === 'event' ? first.eventId : ''
}

/** Loads the next page of the past, and keeps what stood at the top in view. */
export const useOlderEvents = (
  communityId: string,
  items: readonly EventListItem[],
  {scrollTo}: Pick<ReturnType<typeof useScrolledList>, 'scrollTo'>,
) => {
  const {fetchNextPage, hasNextPage, isFetchingNextPage} = useCommunityEventsQuery({
    communityId,
    enabled: false,
  })
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const formerFirst = useRef('')

  const keepInView = useEffectEvent(() => {
    const eventId = formerFirst.current
    if (!eventId || firstEventId(items) === eventId) return
    formerFirst.current = ''
    const index = items.findIndex(item => item.kind === 'event' && item.eventId === eventId)
    // Its day stands above it.
    if (index > 0) scrollTo(index - 1, false, -28)
  })
  useEffect(() => keepInView(), [items])

  return {
    hasMore: hasNextPage,
    isLoading: isFetchingNextPage,
    load: async () => {
      formerFirst.current = firstEventId(items)
      const {isFetchNextPageError} = await fetchNextPage()
      if (isFetchNextPageError)
        showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    },
  }
}
