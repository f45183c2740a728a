import {useQuery} from '@tanstack/react-query'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import {useState} from 'react'
import {View} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctions} from '@/model/data/calls/FirebaseFunctions'
import type {MailchimpAudience} from '@/model/groups/communityRecords'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {DropDownMenu} from '@/ui/choices/DropDownMenu'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MailchimpFirebase} from './MailchimpFirebase'

type AudienceChooserProps = {apiKey: string; storedAudience: MailchimpAudience | undefined}

const useAudiencesQuery = (apiKey: string) => {
  const logger = useLoggingService()
  return useQuery({
    gcTime: 0,
    networkMode: 'always',
    queryFn: async () => {
      try {
        const fetchAudiences = FirebaseFunctions().httpsCallable<MailchimpAudience[] | null>(
          'mailchimp-fetchAllAudiences',
        )
        return (await fetchAudiences({apiKey})).data ?? []
      } catch (error) {
        logger.logError(error, 'fetching mailchimp audiences')
        throw error
      }
    },
    queryKey: ['mailchimpAudiences', apiKey],
    retry: false,
  })
}

/** Selects the Mailchimp audience to which the group's members are added. */
export function AudienceChooser({apiKey, storedAudience}: AudienceChooserProps) {
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const {data: audiences, isError, isPending, refetch} = useAudiencesQuery(apiKey)
  // The API key may now belong to another account, which doesn't contain the stored audience.
  const syncedAudience = audiences?.find(({id}) => id === storedAudience?.id)
  const [isSyncing, setIsSyncing] = useState(false)
  const {isSaving, setValue, submit, values} = useRecordForm<{audience?: MailchimpAudience}>({
    record: {audience: syncedAudience},
    save: async ({audience}) => {
      await dispatch(MailchimpFirebase.SaveSyncedAudience(audience))
      setIsSyncing(audience !== undefined)
    },
  })
  const chosen = values?.audience

  return (
    <View>
      <HorizontalSeparator />
      <ZorviTypography>{t('mailchimpSettings:chooseAudience')}</ZorviTypography>
      <Spacer />
      {isError && !audiences && <RetryNote onRetry={refetch} />}
      {isPending && <Spinner color={NewPalette.grey[500]} />}
      {audiences && (
        <DropDownMenu
          items={[
            {
              key: '',
              label: t('mailchimpSettings:noAudience'),
              onPress: () => setValue('audience', undefined),
            },
            ...audiences.map(audience => ({
              key: audience.id,
              label: audience.name,
              onPress: () => setValue('audience', audience),
            })),
          ]}
          placeholder={t('mailchimpSettings:audiencePlaceholder')}
          value={chosen?.id}
        />
      )}
      {chosen?.id !== syncedAudience?.id && (
        <>
          <Spacer />
          <NewZorviButton
            busy={isSaving}
            color={NewPalette.secondary.base}
            label={t('shared:saveChanges')}
            onPress={submit}
            size="medium"
          />
        </>
      )}
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={() => setIsSyncing(false)}
        text={t('mailchimpSettings:syncingNow')}
        visible={isSyncing}
      />
    </View>
  )
}
