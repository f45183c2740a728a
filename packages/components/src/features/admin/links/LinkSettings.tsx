import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {isEmailAddress} from '@/model/auth/isEmailAddress'
import {selectCommunitySettings} from '@/model/groups/communitiesSelectors'
import {CommunityFirebase} from '@/model/groups/CommunityFirebase'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import type {RootState} from '@/model/store/RootState'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {MaybeAddCard} from '@/ui/cards/MaybeAddCard'
import {LeaveGuard, shortDiscardTexts} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {NewZorviTextInput, type NewZorviTextInputProps} from '@/ui/inputs/NewZorviTextInput'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GroupSettingsStyles} from '../frame/GroupSettingsStyles'
import {useSaveAndLeave} from '../frame/useSaveAndLeave'

/** The group's links and contact address. */
type GroupLinks = {
  linkEmail: string
  linkInstagram: string
  linkLinkedIn: string
  linkWebsite: string
}

const useStoredLinks = (communityId: string): GroupLinks | undefined => {
  const settings = useSelector((state: RootState) => selectCommunitySettings(state)[communityId])
  if (!settings) return undefined
  const {linkEmail = '', linkInstagram = '', linkLinkedIn = '', linkWebsite = ''} = settings
  return {linkEmail, linkInstagram, linkLinkedIn, linkWebsite}
}

const findEmailError = (email: string): TextKey | undefined => {
  if (email === '') return 'shared:emailRequired'
  return isEmailAddress(email) ? undefined : 'shared:emailInvalid'
}

export function LinkSettings() {
  const {t} = useTranslation()
  const communityId = useInitialGroupId()
  const form = useRecordForm<GroupLinks>({
    record: useStoredLinks(communityId),
    save: (links, _, baseValues) =>
      CommunityFirebase.UpdateCommunitySettings(communityId, links, baseValues),
  })
  const saveAndLeave = useSaveAndLeave(form)
  const {guard, isSaving, setValue, values} = form
  if (!values) return <LoadingScreen />

  const emailError = findEmailError(values.linkEmail)
  const field = (name: keyof GroupLinks) => ({
    onChangeText: (text: string) => setValue(name, text),
    value: values[name],
  })
  return (
    <ZorviContainer maxWidth="xs" style={styles.content}>
      <LeaveGuard {...guard} texts={shortDiscardTexts} />
      <MaybeAddCard>
        <View style={styles.fields}>
          <LinkField
            {...field('linkWebsite')}
            inputMode="url"
            label={t('adminSettings:webPage')}
            placeholder="https://example.com"
            textContentType="URL"
          />
          <LinkField
            {...field('linkEmail')}
            description={t('adminSettings:groupEmailaddressDescription')}
            error={emailError && t(emailError)}
            keyboardType="email-address"
            label={t('adminSettings:groupEmailaddress')}
            placeholder="hello@example.com"
            textContentType="emailAddress"
          />
          <LinkField
            {...field('linkInstagram')}
            label={t('adminSettings:instagram')}
            placeholder={t('shared:example', {example: 'my_community'})}
          />
          <LinkField
            {...field('linkLinkedIn')}
            label={t('adminSettings:linkedIn')}
            placeholder="https://www.linkedin.com/company/example"
          />
          <NewZorviButton
            busy={isSaving}
            disabled={!guard.hasUnsavedChanges || emailError !== undefined}
            label={t('shared:save')}
            onPress={saveAndLeave}
            size="large"
          />
        </View>
      </MaybeAddCard>
    </ZorviContainer>
  )
}

type LinkFieldProps = NewZorviTextInputProps & {description?: string; label: string}

function LinkField({description, label, ...inputProps}: LinkFieldProps) {
  return (
    <View style={styles.field}>
      <ZorviTypography style={GroupSettingsStyles.settingsTitle}>{label}</ZorviTypography>
      {description && (
        <ZorviTypography style={GroupSettingsStyles.settingsDescription}>
          {description}
        </ZorviTypography>
      )}
      <NewZorviTextInput accessibilityLabel={label} autoCapitalize="none" {...inputProps} />
    </View>
  )
}

const styles = StyleSheet.create({
  content: {padding: StyleConstants.SPACING},
  field: {gap: 4},
  fields: {gap: 1.5 * StyleConstants.SPACING},
})
