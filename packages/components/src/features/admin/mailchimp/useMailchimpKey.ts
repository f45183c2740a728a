import {queryOptions, useQuery, useQueryClient} from '@tanstack/react-query'
import {useRef, useState} from 'react'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import {refusalKey} from '@/model/data/calls/refusals'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {MailchimpFirebase} from './MailchimpFirebase'

export const MailchimpApiKeyState = {IDLE: 0, INVALID: 3, TESTING: 1, VALID: 2} as const
export type MailchimpApiKeyState = (typeof MailchimpApiKeyState)[keyof typeof MailchimpApiKeyState]

/** Tests an API key. Each key has its own query, so that a late response doesn't affect another key. */
const pingQuery = (apiKey: string) =>
  queryOptions({
    enabled: apiKey !== '',
    gcTime: 0,
    networkMode: 'always',
    queryFn: async () => {
      await FirebaseFunctions().httpsCallable('mailchimp-ping')({apiKey})
      return true
    },
    queryKey: ['mailchimpPing', apiKey],
    // A rejected key is always stale.
    refetchOnWindowFocus: false,
    retry: false,
    staleTime: Infinity,
  })

/** State of the API key field. A key is stored only after Mailchimp has accepted it. */
export const useMailchimpKey = (storedKey: string) => {
  const communityId = useInitialGroupId()
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [text, setText] = useState(storedKey)
  const [apiKey, setApiKey] = useState(storedKey)
  const latestKey = useRef(apiKey)
  const [isSaving, setIsSaving] = useState(false)
  const {isFetching, isSuccess} = useQuery(pingQuery(apiKey))

  const findState = () => {
    if (apiKey === '') return MailchimpApiKeyState.IDLE
    if (isFetching) return MailchimpApiKeyState.TESTING
    return isSuccess ? MailchimpApiKeyState.VALID : MailchimpApiKeyState.INVALID
  }
  const state = findState()

  const testAndStore = async () => {
    try {
      if (text) await queryClient.fetchQuery(pingQuery(text))
    } catch {
      // The field shows the error.
      return
    }
    if (latestKey.current !== text) return
    try {
      await dispatch(MailchimpFirebase.SaveApiKey(text, communityId))
    } catch (failure) {
      showSnackbar({text: t(refusalKey(failure) ?? 'shared:genericErrorShort'), variant: 'danger'})
    }
  }

  const save = async () => {
    latestKey.current = text
    setApiKey(text)
    setIsSaving(true)
    await testAndStore()
    if (latestKey.current === text) setIsSaving(false)
  }

  const isSettled = text === storedKey && state !== MailchimpApiKeyState.INVALID
  return {
    apiKey,
    canSave: text !== apiKey || !(isSaving || isSettled),
    save,
    setText: (typed: string) => setText(typed.trim()),
    state,
    text,
  }
}
