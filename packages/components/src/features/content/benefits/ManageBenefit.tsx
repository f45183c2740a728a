import {useRoute} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import {useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {usePermissionGate} from '@/features/roles/usePermissionGate'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import type {BenefitRecord} from '@/model/content/benefitRecord'
import {isWebAddress, addScheme} from '@/model/content/webAddress'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {
  CommunityStateQueryKey,
  fetchLatestCommunityState,
} from '@/model/groups/useCommunityStateQuery'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useAfterNextRender} from '@/model/navigation/useAfterNextRender'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {BenefitFieldsForm} from './BenefitFieldsForm'
import {
  type BenefitForm,
  isRoleMissing,
  toBenefitFields,
  toBenefitForm,
  toBaseFields,
} from './benefitForm'
import {useCreateBenefitMutation, useUpdateBenefitMutation} from './benefitMutations'
import {DeleteBenefit} from './DeleteBenefit'
import {useBenefit} from './useBenefit'

export function AddBenefitScreen() {
  return <ManageBenefit benefitId="" />
}

export function ManageBenefitScreen() {
  return <ManageBenefit benefitId={useRoute<RouteOf<'ManageBenefitScreen'>>().params.benefitId} />
}

const useSaveBenefit = (communityId: string, benefit: BenefitRecord | undefined) => {
  const client = useQueryClient()
  const navigation = useZorviNavigation()
  const create = useCreateBenefitMutation(communityId)
  const update = useUpdateBenefitMutation(communityId)
  // The same id for each attempt, so that a retry doesn't create the benefit twice.
  const [requestId] = useState(randomUuid)
  /** Saves, and returns the navigation to run afterwards. */
  return async (form: BenefitForm, baseForm: BenefitForm) => {
    if (benefit) {
      const {benefitId} = benefit
      // Two leaders may each have removed one of two roles. Without any role, everybody could see the code.
      if (isRoleMissing(form)) {
        // After loading the other leader's change, the form marks the missing role.
        void client.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
        throw new Error('No role is left')
      }
      const fields = toBenefitFields(form, communityId)
      const baseFields = toBaseFields(baseForm, communityId)
      await update.mutateAsync({asRead: baseFields, benefit: fields, benefitId, type: 'benefit'})
      return navigation.goBack
    }
    const fields = toBenefitFields(form, communityId)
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

const leaveTexts = {
  body: 'shared:changesWillNotBeSaved',
  leave: 'shared:discard',
  stay: 'shared:cancel',
  title: 'shared:discardChanges',
} as const

const noErrors = {isRoleMissing: false, name: '', url: ''}

export function ManageBenefit({benefitId}: {benefitId: string}) {
  const logger = useLoggingService()
  const communityId = useSelector(selectActiveCommunityId)
  const {benefit, isGone, placeholder} = useBenefit(communityId, benefitId)
  const mayWrite = useHasRolePermission({communityId, permission: 'benefitsWrite'})
  const accessNote = usePermissionGate(communityId, mayWrite)
  const afterNextRender = useAfterNextRender()
  const continueWhenFocused = useContinueWhenFocused()
  const save = useSaveBenefit(communityId, benefit)
  const {t} = useTranslation()
  const [isUploading, setIsUploading] = useState(false)
  const [hasTriedSaving, setHasTriedSaving] = useState(false)
  const navigateAfterSave = useRef(() => {})
  const form = useRecordForm<BenefitForm>({
    isGone,
    readLatest: async () => {
      const {benefits = []} = benefitId ? await fetchLatestCommunityState(communityId) : {}
      return toBenefitForm(benefits.find(other => other.benefitId === benefitId) ?? benefit ?? {})
    },
    record: benefit || !benefitId ? toBenefitForm(benefit ?? {}) : undefined,
    save: async (_, fields, baseForm) => {
      try {
        navigateAfterSave.current = await save(fields, baseForm)
      } catch (error) {
        // Doesn't log the benefit's code and texts.
        logger.logError(error, 'error creating/updating benefit', {benefitId, communityId})
        throw error
      }
    },
  })
  const {resetChanges, guard, hasChanges, isSaving, submit, values} = form
  const isFormVisible = values !== undefined && !accessNote && (!isGone || hasChanges)
  const errors = {
    isRoleMissing: values !== undefined && isRoleMissing(values),
    name: values?.name.trim() ? '' : t('benefits:nameRequired'),
    url: !values?.url || isWebAddress(addScheme(values.url)) ? '' : t('shared:invalidURL'),
  }

  const publish = async () => {
    setHasTriedSaving(true)
    if (Object.values(errors).some(Boolean) || !(await submit())) return
    // If another screen covers the form, it closes on return: publishing again would overwrite this benefit.
    afterNextRender(() => continueWhenFocused(() => navigateAfterSave.current()))
  }
  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard
        {...guard}
        hasUnsavedChanges={guard.hasUnsavedChanges || isUploading}
        texts={leaveTexts}
      />
      <MobileHeader
        left={<BackButton />}
        maxWidth={StyleConstants.COLUMN}
        title={t(benefitId ? 'benefits:editBenefit' : 'benefits:addBenefit')}
      />
      {isFormVisible ? (
        <ZorviScrollView
          contentContainerStyle={{paddingBottom: 220}}
          keyboardOffset={180}
          keyboardShouldPersistTaps="handled"
        >
          <ZorviContainer maxWidth={StyleConstants.COLUMN} style={styles.form}>
            <BenefitFieldsForm
              benefitId={benefitId}
              errors={hasTriedSaving ? errors : noErrors}
              onUploading={setIsUploading}
              setValue={form.setValue}
              values={values}
            />
          </ZorviContainer>
        </ZorviScrollView>
      ) : (
        (accessNote ?? placeholder)
      )}
      <StickyBottomView buttonContainerStyle={styles.column} visible={isFormVisible}>
        <View style={styles.buttons}>
          <NewZorviButton
            busy={isSaving || isUploading}
            label={t(benefitId ? 'shared:save' : 'shared:publish')}
            onPress={() => void publish()}
            size="large"
            testID={TestId.EditBenefit_Publish}
          />
          {benefitId !== '' && (
            <DeleteBenefit
              benefitId={benefitId}
              communityId={communityId}
              isBusy={isSaving}
              onDeleted={resetChanges}
            />
          )}
        </View>
      </StickyBottomView>
    </View>
  )
}

const styles = StyleSheet.create({
  buttons: {gap: 8, padding: StyleConstants.SPACING},
  column: {maxWidth: StyleConstants.COLUMN},
  form: {gap: 24, padding: StyleConstants.SPACING},
})
