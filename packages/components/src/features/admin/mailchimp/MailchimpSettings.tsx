import {useQuery} from '@tanstack/react-query'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {Addresses} from '@/config/settings'
import {
  selectActiveCommunityId,
  selectActiveGroupAdminSettings,
} from '@/model/groups/communitiesSelectors'
import type {MailchimpSettingsRecord} from '@/model/groups/communityRecords'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AudienceChooser} from './AudienceChooser'
import {MailchimpFirebase} from './MailchimpFirebase'
import {MailchimpApiKeyState, useMailchimpKey} from './useMailchimpKey'

/** Connects the group to its leader's Mailchimp account. */
export function MailchimpSettings() {
  const dispatch = useAppDispatch()
  const communityId = useSelector(selectActiveCommunityId)
  const stored = useSelector(selectActiveGroupAdminSettings).mailchimp
  const {isError, isFetching, refetch} = useQuery({
    gcTime: 0,
    networkMode: 'always',
    queryFn: async () => {
      await dispatch(MailchimpFirebase.LoadMailchimpSettings())
      return true
    },
    queryKey: ['mailchimpSettings', communityId],
    // Reading again when the app regains focus would discard unsaved input.
    staleTime: Infinity,
  })
  if (isFetching) return <Spinner size="large" style={styles.waiting} />
  if (isError) return <RetryNote onRetry={refetch} />
  return <MailchimpForm key={communityId} stored={stored ?? {}} />
}

function MailchimpForm({stored}: {stored: MailchimpSettingsRecord}) {
  const {t} = useTranslation()
  const key = useMailchimpKey(stored.apiKey ?? '')
  return (
    <View style={styles.content}>
      <Introduction />
      <NewZorviTextInput
        RightComponent={<KeyStateIcon state={key.state} />}
        autoCapitalize="none"
        // Otherwise, browsers fill in the leader's own password.
        autoComplete="new-password"
        error={key.state === MailchimpApiKeyState.INVALID}
        label={t('mailchimpSettings:apiKey')}
        onChangeText={key.setText}
        returnKeyType="next"
        secureTextEntry
        value={key.text}
      />
      {key.state === MailchimpApiKeyState.INVALID && (
        <ZorviTypography role="alert" style={TextStyles.error}>
          {t('mailchimpSettings:rejectedApiKey')}
        </ZorviTypography>
      )}
      {key.canSave && (
        <NewZorviButton
          color={NewPalette.secondary.base}
          label={t('shared:saveChanges')}
          onPress={key.save}
          size="medium"
        />
      )}
      {key.state === MailchimpApiKeyState.VALID && (
        <AudienceChooser apiKey={key.apiKey} storedAudience={stored.syncedAudience} />
      )}
    </View>
  )
}

function KeyStateIcon({state}: {state: MailchimpApiKeyState}) {
  if (state === MailchimpApiKeyState.TESTING) return <Spinner color={NewPalette.grey[500]} />
  if (state === MailchimpApiKeyState.VALID) {
    return <CircleCheck color={NewPalette.primary.base} size={24} />
  }
  if (state === MailchimpApiKeyState.INVALID) {
    return <CircleAlert color={NewPalette.error.base} size={24} />
  }
  return null
}

const bold = {bold: <ZorviTypography variant="body1-semibold" />}
const points = [
  'mailchimpSettings:doNotWorryAboutDuplicates',
  'mailchimpSettings:oneWay',
  'mailchimpSettings:recurring',
] as const

function Introduction() {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  return (
    <View style={styles.introduction}>
      <ZorviTypography variant="body1-semibold">
        {t('mailchimpSettings:sendInfoFromZorvi')}
      </ZorviTypography>
      <ZorviTypography>{t('mailchimpSettings:sendInfoFromZorviBody')}</ZorviTypography>
      {points.map(point => (
        <ZorviTypography key={point}>
          {'• '}
          <TranslatedMarkup components={bold} i18nKey={point} />
        </ZorviTypography>
      ))}
      <ZorviTypography>
        <TranslatedMarkup
          components={{
            highlight: (
              <ZorviTypography
                color={NewPalette.secondary.base}
                href={Addresses.mailchimpHelp}
                onPress={() => navigation.goToExternalUri(Addresses.mailchimpHelp)}
                role="link"
              />
            ),
          }}
          i18nKey="mailchimpSettings:toGetStarted"
          values={{instructions: t('mailchimpSettings:seeHere')}}
        />
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  introduction: {gap: StyleConstants.SPACING, marginBottom: StyleConstants.SPACING},
  waiting: {flex: 1},
})
