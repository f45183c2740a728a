import FileText from 'lucide-react-native/icons/file-text'
import KeyRound from 'lucide-react-native/icons/key-round'
import Link from 'lucide-react-native/icons/link'
import Plus from 'lucide-react-native/icons/plus'
import Tag from 'lucide-react-native/icons/tag'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import {RoleSelector} from '@/features/roles/picker/RoleSelector'
import {useNetworks} from '@/model/auth/settings/useNetworks'
import {addScheme} from '@/model/content/webAddress'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {AudienceMenu} from '../AudienceMenu'
import type {BenefitForm} from './benefitForm'

const maxSummaryLength = 25

type FieldsProps = {
  benefitId: string
  errors: {isRoleMissing: boolean; name: string; url: string}
  onUploading: (isUploading: boolean) => void
  setValue: <Field extends keyof BenefitForm>(field: Field, value: BenefitForm[Field]) => void
  values: BenefitForm
}

/** The form fields of a benefit. */
export function BenefitFieldsForm({benefitId, errors, onUploading, setValue, values}: FieldsProps) {
  const communityId = useSelector(selectActiveCommunityId)
  const {t} = useTranslation()
  const networks = Object.fromEntries(
    Object.entries(useNetworks()).filter(([, {communityIds}]) => communityIds?.[communityId]),
  )
  return (
    <>
      <EditableImage
        aspectRatio={1}
        callToAction={t('shared:addPhoto')}
        callToActionVisible
        cropShape="square"
        imageUri={values.imageUrl}
        onRemove={values.imageUrl ? () => setValue('imageUrl', '') : undefined}
        onUploadComplete={(_, result) => {
          onUploading(false)
          if (result.success) setValue('imageUrl', result.downloadUrl)
        }}
        onUploadStart={() => onUploading(true)}
        recordId={benefitId}
        storagePath="benefits"
      />
      <AudienceMenu
        networkId={values.networkId}
        networks={networks}
        onChange={networkId => setValue('networkId', networkId)}
      />
      <NewZorviTextInput
        error={errors.name}
        label={t('shared:name')}
        onChangeText={name => setValue('name', name)}
        testID={TestId.EditBenefit_NameInput}
        value={values.name}
      />
      <NewZorviTextInput
        LeftIcon={FileText}
        label={t('shared:description')}
        maxHeight={240}
        multiline
        numberOfLines={3}
        onChangeText={description => setValue('description', description)}
        testID={TestId.EditBenefit_DescriptionInput}
        value={values.description}
      />
      <NewZorviTextInput
        LeftIcon={Link}
        autoCapitalize="none"
        error={errors.url}
        inputMode="url"
        label={t('shared:link')}
        onBlur={() => setValue('url', addScheme(values.url))}
        onChangeText={url => setValue('url', url)}
        value={values.url}
      />
      {!values.isCodeHidden && (
        <DiscountFields isRoleMissing={errors.isRoleMissing} setValue={setValue} values={values} />
      )}
    </>
  )
}

type DiscountProps = Pick<FieldsProps, 'setValue' | 'values'> & {isRoleMissing: boolean}

function DiscountFields({isRoleMissing, setValue, values}: DiscountProps) {
  const {t} = useTranslation()
  return (
    <>
      <SwitchControl
        onValue={isOn => setValue('showDiscount', isOn)}
        title={t('benefits:discount')}
        value={values.showDiscount}
      />
      {values.showDiscount && (
        <View style={styles.discount}>
          <NewZorviTextInput
            LeftIcon={KeyRound}
            autoCapitalize="characters"
            label={t('shared:code')}
            onChangeText={code => setValue('code', code)}
            placeholder={t('benefits:codePlaceholder')}
            value={values.code}
          />
          <NewZorviTextInput
            LeftIcon={Tag}
            label={t('shared:summary')}
            maxLength={maxSummaryLength}
            onChangeText={summary => setValue('summary', summary)}
            placeholder={t('benefits:discountSummaryPlaceholder')}
            value={values.summary}
          />
          <SwitchControl
            description={t('benefits:restrictVisibilityExplainerText')}
            onValue={isOn => setValue('showRoleSelector', isOn)}
            title={t('benefits:restrictVisibility')}
            value={values.showRoleSelector}
          />
          {values.showRoleSelector && (
            <RoleSelector
              Icon={Plus}
              description={t('roles:selectRole')}
              isMissing={isRoleMissing}
              onChange={roleIds => setValue('roleIds', roleIds)}
              testID={TestId.RoleSelector_Open}
              title={t('roles:title')}
              value={values.roleIds}
            />
          )}
        </View>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  discount: {gap: 24, paddingLeft: StyleConstants.SPACING},
})
