import {useQueryClient} from '@tanstack/react-query'
import {type ReactNode, useContext, useEffect, useMemo} from 'react'
import {type FieldErrors, type Resolver, useForm, type UseFormReturn} from 'react-hook-form'
import {Keyboard} from 'react-native'
import {useSelector} from 'react-redux'
import type {MemberPrivateInfo} from '@/model/account/privateInfo/privateInfoRecords'
import {
  InvalidatePrivateInfoQuery,
  usePrivateInfoQuery,
} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId, selectAuthPhoneNumber} from '@/model/auth/authSelectors'
import {selectActiveUserEmail} from '@/model/auth/settings/userSettingsSelectors'
import {databasePath} from '@/model/data/database/databasePath'
import {FirebaseDatabase} from '@/model/data/database/FirebaseDatabase'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {getInitialValues} from './privateInfoValues'
import {type PrivateInfoFormValues, PrivateInfoSchema} from './PrivateInfoSchema'

export type PrivateInfoFormState = Pick<
  UseFormReturn<PrivateInfoFormValues>,
  'control' | 'getValues' | 'setValue'
> & {submit: () => void}

const resolver: Resolver<PrivateInfoFormValues> = async values => {
  const {error} = PrivateInfoSchema(values).safeParse(values)
  if (!error) return {errors: {}, values}
  const errors: Record<string, unknown> = {}
  for (const {message, path} of error.issues) {
    const [field = '', id] = path.map(String)
    const entry = {message, type: 'validation'}
    if (id === undefined) errors[field] ??= entry
    else errors[field] = {[id]: entry, ...Object(errors[field])}
  }
  return {errors: errors as FieldErrors<PrivateInfoFormValues>, values: {}}
}

type Messages = {readonly [field: string]: Messages | string}

/** Error messages by field. Those of custom questions are nested by question id. */
const getMessages = (errors: object): Messages =>
  Object.fromEntries(
    Object.entries(errors).map(([field, error]) => [
      field,
      typeof error.message === 'string' ? error.message : getMessages(error),
    ]),
  )

type ProviderProps = {
  children: (formState: PrivateInfoFormState) => ReactNode
  /** Called with valid answers only. Must handle its own errors. */
  onSubmit: (values: PrivateInfoFormValues) => Promise<void>
}

/**
 * Form state for the private info that the current group asks for. The form is shown only after the stored
 * answers have loaded: saving an empty form would delete them.
 */
export function PrivateInfoFormProvider(props: ProviderProps) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const {data, isError, isFetching, refetch} = usePrivateInfoQuery(communityId, userId)
  useEffect(() => {
    if (!communityId || !userId) return undefined
    // Reports the stored answers at once, and again when the user changes them on another device.
    const answers = FirebaseDatabase().ref(
      databasePath`/communityMemberPrivateInfo/${communityId}/${userId}`,
    )
    answers.on('value', () => void refetch())
    return () => answers.off()
  }, [communityId, refetch, userId])
  if (data !== undefined && communityProfile) {
    return <Form {...props} answers={data ?? {}} communityProfile={communityProfile} />
  }
  return isError ? (
    <RetryNote isBusy={isFetching} onRetry={() => void refetch()} />
  ) : (
    <LoadingScreen />
  )
}

type FormProps = ProviderProps & {
  answers: MemberPrivateInfo
  communityProfile: CommunityProfileRecord
}

function Form({answers, children, communityProfile, onSubmit}: FormProps) {
  const client = useQueryClient()
  const logger = useLoggingService()
  const {communityId} = useContext(CommunityContext)
  const email = useSelector(selectActiveUserEmail)
  const phoneNumber = useSelector(selectAuthPhoneNumber)
  const userId = useSelector(selectActiveUserId)
  const {newMemberSettings} = communityProfile
  const values = useMemo(
    () => getInitialValues(newMemberSettings ?? {}, {email, phoneNumber}, answers),
    [answers, email, newMemberSettings, phoneNumber],
  )
  // Edited fields keep their value; the others follow the record.
  const {control, getValues, handleSubmit, setValue} = useForm<PrivateInfoFormValues>({
    defaultValues: values,
    reValidateMode: 'onChange',
    resetOptions: {keepDirtyValues: true, keepErrors: true},
    resolver,
    shouldFocusError: true,
    values,
  })

  const submit = handleSubmit(
    async answered => {
      Keyboard.dismiss()
      await onSubmit(answered)
      InvalidatePrivateInfoQuery(client, communityId, userId)
    },
    errors => logger.logEvent(AnalyticsEvent.PrivateInfo_Error, {errors: getMessages(errors)}),
  )
  return children({control, getValues, setValue, submit: () => void submit()})
}
