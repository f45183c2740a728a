import {keepPreviousData} from '@tanstack/react-query'
import {useEffect, useState} from 'react'
import {useApiFetchQuery} from '@/model/data/calls/apiQueries'
import {MINUTE, WEEK} from '@/model/time/durations'

type ContactByName = {fullName?: string; profilePhotoUri?: string; userId?: string}

/** People who share a group with the person, by name; asked for once the typing has paused. */
export const useMyContactsByNameQuery = ({context, query}: {context: string; query: string}) => {
  const [settled, setSettled] = useState(query)
  useEffect(() => {
    const timer = setTimeout(() => setSettled(query), 500)
    return () => clearTimeout(timer)
  }, [query])
  return useApiFetchQuery<{query?: string; users?: ContactByName[]}>(
    {context, query: settled, type: 'myContacts'},
    {
      enabled: settled.trim() !== '',
      gcTime: WEEK,
      placeholderData: keepPreviousData,
      queryKey: ['myContactsByName', settled],
      staleTime: 5 * MINUTE,
    },
  )
}
