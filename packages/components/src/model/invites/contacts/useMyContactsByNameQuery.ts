import {keepPreviousData} from '@tanstack/react-query'
import {useEffect, useState} from 'react'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, WEEK} from '@/model/time/durations'

type ContactByName = {fullName?: string; profilePhotoUri?: string; userId?: string}

/** Searches by name for people who share a group with the user. Debounced while the user types. */
export const useMyContactsByNameQuery = ({context, query}: {context: string; query: string}) => {
  const [debouncedQuery, setDebouncedQuery] = useState(query)
  useEffect(() => {
    const timer = setTimeout(() => setDebouncedQuery(query), query ? 500 : 0)
    return () => clearTimeout(timer)
  }, [query])
  return useApiFetchQuery<{query?: string; users?: ContactByName[]}>(
    {context, query: debouncedQuery, type: 'myContacts'},
    {
      enabled: debouncedQuery.trim() !== '',
      gcTime: WEEK,
      // Otherwise, the next search would start with the results of the one before.
      initialData: debouncedQuery.trim() ? undefined : {},
      placeholderData: keepPreviousData,
      queryKey: ['myContactsByName', debouncedQuery],
      staleTime: 5 * MINUTE,
    },
  )
}
