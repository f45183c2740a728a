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

/** Loads older events above the list, and keeps the scroll position. */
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
  const previousFirstId = useRef('')

  const restorePosition = useEffectEvent(() => {
    const eventId = previousFirstId.current
    if (!eventId || firstEventId(items) === eventId) return
    previousFirstId.current = ''
    const index = items.findIndex(item => item.kind === 'event' && item.eventId === eventId)
    // The previous row is the event's day heading.
    if (index > 0) scrollTo(index - 1, false, -28)
  })
  useEffect(() => restorePosition(), [items])

  return {
    hasMore: hasNextPage,
    isLoading: isFetchingNextPage,
    load: async () => {
      previousFirstId.current = firstEventId(items)
      const {isFetchNextPageError} = await fetchNextPage()
      if (isFetchNextPageError)
        showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
    },
  }
}
