import {useRoute} from '@react-navigation/native'
import FileText from 'lucide-react-native/icons/file-text'
import KeyRound from 'lucide-react-native/icons/key-round'
import Link from 'lucide-react-native/icons/link'
import Plus from 'lucide-react-native/icons/plus'
import Tag from 'lucide-react-native/icons/tag'
import {useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../../ui/buttons/NewZorviButton'
import {useRecordForm} from '../../../ui/forms/useRecordForm'
import {NewZorviTextInput} from '../../../ui/inputs/NewZorviTextInput'
import {SwitchControl} from '../../../ui/inputs/SwitchControl'
import {BackButton} from '../../../ui/layout/BackButton'
import {MobileHeader} from '../../../ui/layout/MobileHeader'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {StickyBottomView} from '../../../ui/layout/StickyBottomView'
import {ZorviContainer} from '../../../ui/layout/ZorviContainer'
import {ZorviScrollView} from '../../../ui/layout/ZorviScrollView'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {DeleteDialog} from '../../../ui/overlays/DeleteDialog'
import {useShowSnackbar} from '../../../ui/overlays/useShowSnackbar'
import {useZorviDialogState} from '../../../ui/overlays/useZorviDialogState'
import {TestId} from '../../../ui/testIds/TestId'
import {useTranslation} from '../../../ui/translations/useTranslation'
import {useLoggingService} from '../../analytics/LoggingContext'
import {randomUuid} from '../../analytics/randomUuid'
import {useNetworks} from '../../auth/useNetworks'
import {ACTION_REMOVE_THREAD} from '../../chat/threadsActions'
import type {BenefitRecord} from '../../data/useCommunityStateQuery'
import {selectActiveCommunityId} from '../../groups/communitiesSelectors'
import {GroupFormGuard} from '../../groups/GroupFormGuard'
import {EditableImage} from '../../media/editableImage/EditableImage'
import type {RouteOf} from '../../navigation/screenTable'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {ZorviLinks} from '../../navigation/ZorviLinks'
import {RoleSelector} from '../../roles/picker/RoleSelector'
import {useHasRolePermission} from '../../roles/useHasRolePermission'
import {useRefusal} from '../../roles/useRefusal'
import {useAppDispatch} from '../../store/useAppDispatch'
import {AudienceMenu} from '../AudienceMenu'
import {isWebAddress, withScheme} from '../webAddress'
import {
  useCreateBenefitMutation,
  useDeleteBenefitMutation,
  useUpdateBenefitMutation,
} from './benefitMutations'
import {type BenefitForm, isCodeWithheld, toBenefitFields, toBenefitForm} from './benefitRecord'
import {useBenefit} from './useBenefit'

const longestSummary = 25

export function AddBenefitScreen() {
  return <ManageBenefit benefitId="" />
}

export function ManageBenefitScreen() {
  return <ManageBenefit benefitId={useRoute<RouteOf<'ManageBenefitScreen'>>().params.benefitId} />
}

const useSaveBenefit = (communityId: string, benefit: BenefitRecord | undefined) => {
  const navigation = useZorviNavigation()
  const create = useCreateBenefitMutation(communityId)
  const update = useUpdateBenefitMutation(communityId)
  // The same for each try, so that a lost answer doesn't publish the benefit twice.
  const [requestId] = useState(randomUuid)
  /** Answers where to go on. */
  return async (form: BenefitForm) => {
    const isCodeHidden = benefit !== undefined && isCodeWithheld(benefit)
    const fields = toBenefitFields(form, {communityId, isCodeHidden})
    if (benefit) {
      const {benefitId} = benefit
      await update.mutateAsync({benefit: fields, benefitId, type: 'benefit'})
      return navigation.goBack
    }
    const newId = await create.mutateAsync({benefit: fields, requestId, type: 'benefit'})
    return () => {
      navigation.goBack()
      setTimeout(
        () => navigation.goToDeepLink(ZorviLinks.Benefits_Details(communityId, newId ?? '')),
        100,
      )
    }
  }
}

export function ManageBenefit({benefitId}: {benefitId: string}) {
  const logger = useLoggingService()
  const communityId = useSelector(selectActiveCommunityId)
  const {benefit, placeholder} = useBenefit(communityId, benefitId)
  const mayWrite = useHasRolePermission({communityId, permission: 'benefitsWrite'})
  const refusal = useRefusal(communityId, mayWrite)
  const save = useSaveBenefit(communityId, benefit)
  const {t} = useTranslation()
  const [isUploading, setIsUploading] = useState(false)
  const [wasTried, setWasTried] = useState(false)
  const goOn = useRef(() => {})
  const form = useRecordForm<BenefitForm>({
    record: benefit || !benefitId ? toBenefitForm(benefit ?? {}) : undefined,
    save: async () => {
      if (!form.values) return
      try {
        goOn.current = await save(form.values)
      } catch (error) {
        // Codes and texts are nobody else's business.
        logger.logError(error, 'error creating/updating benefit', {benefitId, communityId})
        throw error
      }
    },
  })
  const {forgetChanges, hasChanges, isSaving, submit, values} = form
  const mistakes = {
    name: values?.name.trim() ? '' : t('benefits:nameRequired'),
    url: !values?.url || isWebAddress(withScheme(values.url)) ? '' : t('shared:invalidURL'),
  }

  const publish = async () => {
    setWasTried(true)
    if (mistakes.name || mistakes.url || !(await submit())) return
    forgetChanges()
    // Once nothing asks about unsaved changes any more.
    setTimeout(() => goOn.current(), 0)
  }
  return (
    <View style={SharedStyles.screenContainer}>
      <GroupFormGuard isArmed={hasChanges} />
      <MobileHeader
        left={<BackButton />}
        title={t(benefitId ? 'benefits:editBenefit' : 'benefits:addBenefit')}
      />
      {values && !refusal ? (
        <ZorviScrollView
          contentContainerStyle={{paddingBottom: 220}}
          keyboardShouldPersistTaps="handled"
        >
          <ZorviContainer maxWidth={500} style={styles.form}>
            <BenefitFieldsForm
              isCodeHidden={benefit !== undefined && isCodeWithheld(benefit)}
              mistakes={wasTried ? mistakes : {name: '', url: ''}}
              onUploading={setIsUploading}
              setValue={form.setValue}
              values={values}
            />
          </ZorviContainer>
        </ZorviScrollView>
      ) : (
        (refusal ?? placeholder)
      )}
      <StickyBottomView visible={values !== undefined && !refusal}>
        <View style={styles.buttons}>
          <NewZorviButton
            busy={isSaving || isUploading}
            label={t(benefitId ? 'shared:save' : 'shared:publish')}
            onPress={() => void publish()}
            size="large"
            testID={TestId.EditBenefit_Publish}
          />
          {benefitId !== '' && (
            <DeleteBenefit benefitId={benefitId} communityId={communityId} isBusy={isSaving} />
          )}
        </View>
      </StickyBottomView>
    </View>
  )
}

type FieldsProps = {
  isCodeHidden: boolean
  mistakes: {name: string; url: string}
  onUploading: (isUploading: boolean) => void
  setValue: <Field extends keyof BenefitForm>(field: Field, value: BenefitForm[Field]) => void
  values: BenefitForm
}

function BenefitFieldsForm({isCodeHidden, mistakes, onUploading, setValue, values}: FieldsProps) {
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
        storagePath="benefits"
      />
      <AudienceMenu
        networkId={values.networkId}
        networks={networks}
        onChange={networkId => setValue('networkId', networkId)}
      />
      <NewZorviTextInput
        error={mistakes.name}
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
        error={mistakes.url}
        inputMode="url"
        label={t('shared:link')}
        onBlur={() => setValue('url', withScheme(values.url))}
        onChangeText={url => setValue('url', url)}
        value={values.url}
      />
      {!isCodeHidden && <DiscountFields setValue={setValue} values={values} />}
    </>
  )
}

function DiscountFields({setValue, values}: Pick<FieldsProps, 'setValue' | 'values'>) {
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
            maxLength={longestSummary}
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

type DeleteBenefitProps = {benefitId: string; communityId: string; isBusy: boolean}

function DeleteBenefit({benefitId, communityId, isBusy}: DeleteBenefitProps) {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {isPending, mutateAsync} = useDeleteBenefitMutation(communityId)
  const {t} = useTranslation()
  const [isAsking, ask, close] = useZorviDialogState()

  const deleteBenefit = async () => {
    try {
      await mutateAsync({benefitId, type: 'benefit'})
      close()
      dispatch(ACTION_REMOVE_THREAD({threadId: benefitId}))
      dispatch(navigation.goToGroup_GroupSettings(communityId))
    } catch (error) {
      logger.logError(error, 'error deleting benefit', {benefitId, communityId})
      showSnackbar({text: t('shared:genericError'), variant: 'danger'})
    }
  }
  return (
    <>
      <NewZorviButton
        color={NewPalette.error.base}
        disabled={isBusy}
        label={t('benefits:deleteBenefit')}
        mode="outlined"
        onPress={ask}
        size="large"
      />
      <DeleteDialog
        body={t('benefits:deleteBenefitHelperText')}
        isBusy={isPending}
        label={t('benefits:deleteBenefit')}
        onConfirm={() => void deleteBenefit()}
        onDismiss={close}
        title={t('benefits:deleteBenefit')}
        visible={isAsking}
      />
    </>
  )
}

const styles = StyleSheet.create({
  buttons: {gap: 8, padding: StyleConstants.SPACING},
  discount: {gap: 24, paddingLeft: StyleConstants.SPACING},
  form: {gap: 24, padding: StyleConstants.SPACING},
})
