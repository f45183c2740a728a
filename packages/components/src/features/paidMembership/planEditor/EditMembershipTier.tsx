import CircleCheck from 'lucide-react-native/icons/circle-check'
import CircleX from 'lucide-react-native/icons/circle-x'
import {useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {CurrencySelector} from '@/features/payments/money/CurrencySelector'
import {MemberFacingMembershipTier} from '@/features/payments/plans/MemberFacingMembershipTier'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {CurrencyUtils} from '@/model/payments/money/CurrencyUtils'
import {useGroupCurrency} from '@/model/payments/money/useGroupCurrency'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {HeaderToggle} from '@/ui/layout/HeaderToggle'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {LightPalette, NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {TestId} from '@/ui/testIds/TestId'
import {EditMembershipTierUiState as UiState} from './EditMembershipTierUiState'
import {PlanFields} from './PlanFields'
import {
  type BillingInterval,
  billingIntervals,
  newPlan,
  type PriceError,
  resolvePriceError,
  toPlanForm,
  toPlanUpdates,
  toPreview,
} from './planForm'
import {useSavePlan} from './useSavePlan'

/** Creates a plan for the group, or edits the given one. */
export function EditMembershipTier({tier}: {tier?: MembershipPlanRecord}) {
  const groupCurrency = useGroupCurrency(useInitialGroupId())
  // An existing plan keeps its currency, even if the group's currency has changed.
  const currency = tier ? (tier.price?.currency ?? '') : groupCurrency
  return currency === undefined ? <LoadingScreen /> : <Editor currency={currency} tier={tier} />
}

function Editor({currency, tier}: {currency: string; tier?: MembershipPlanRecord}) {
  const communityId = useInitialGroupId()
  const communityProfile = useCommunityProfile(communityId)
  const {i18n, t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const continueWhenFocused = useContinueWhenFocused()
  const savePlan = useSavePlan(tier)
  const [uiState, setUiState] = useState(UiState.IDLE)
  const [failureKey, setFailureKey] = useState<TextKey>('memberships:inputsError')
  const [isChoosingCurrency, setIsChoosingCurrency] = useState(false)
  const [wasInvalid, setWasInvalid] = useState(false)
  const [barHeight, setBarHeight] = useState(100)

  const fail = (key: TextKey = 'memberships:inputsError') => {
    setFailureKey(key)
    setUiState(UiState.SAVE_ERROR)
  }
  const record = tier ? toPlanForm(tier) : newPlan
  const form = useRecordForm({
    onSaveError: error => fail(refusalKey(error)),
    record,
    save: (_, fields, asRead) =>
      savePlan(toPlanUpdates(fields, currency), toPlanUpdates(asRead, currency)),
  })
  const {guard, setValue, submit, values = record} = form
  const updates = toPlanUpdates(values, currency)

  const isFreePlan = tier?.price?.amountInCents === 0
  const errors = {
    initiationFee: resolvePriceError({
      amountInCents: updates.initiationFeeInCents,
      currency,
      enforceMinimum: false,
    }),
    name: updates.label === '',
    price: resolvePriceError({
      amountInCents: updates.amountInCents,
      currency,
      enforceMinimum: !isFreePlan,
    }),
  }
  const describe = (error: PriceError | null) =>
    error && wasInvalid
      ? t(error.key, {price: CurrencyUtils.Format(error.limit, i18n.language, currency)})
      : ''

  const save = async () => {
    logger.logEvent(AnalyticsEvent.MembershipTier_SaveSubmit, {tier: tier?.id})
    Keyboard.dismiss()
    if (!currency) {
      setIsChoosingCurrency(true)
      return
    }
    const isInvalid = errors.name || errors.price !== null || errors.initiationFee !== null
    setWasInvalid(isInvalid)
    if (isInvalid) {
      fail()
      return
    }
    setUiState(UiState.SAVE_PENDING)
    if (await submit()) setUiState(UiState.SAVE_COMPLETE)
  }
  const close = () => setUiState(UiState.IDLE)
  const leave = () => {
    setUiState(UiState.GO_BACK)
    // Another screen may cover the editor by now.
    continueWhenFocused(navigation.goBack)
  }

  const hasErrors = errors.price || errors.initiationFee || (wasInvalid && errors.name)
  const isSaved = uiState === UiState.SAVE_COMPLETE || uiState === UiState.GO_BACK
  return (
    <View style={styles.screen}>
      <LeaveGuard {...guard} hasUnsavedChanges={guard.hasUnsavedChanges && !isSaved} />
      <ZorviScrollView
        keyboardOffset={barHeight + 32}
        keyboardShouldPersistTaps="handled"
        testID={TestId.MembershipTierEdit_ScrollView}
      >
        <ZorviContainer maxWidth="xs" style={styles.form}>
          <PlanFields
            errors={{
              initiationFee: describe(errors.initiationFee),
              name: wasInvalid && errors.name,
              price: describe(errors.price),
            }}
            isIntervalOpen={uiState === UiState.BILLING_INTERVAL_PICKER}
            isExisting={tier !== undefined}
            onInterval={() =>
              setUiState(tier ? UiState.CANNOT_EDIT_INTERVAL : UiState.BILLING_INTERVAL_PICKER)
            }
            onLockedPrice={() => setUiState(UiState.CANNOT_EDIT_PRICE)}
            setValue={setValue}
            values={values}
          />
          <HeaderToggle defaultShown title={t('memberships:preview')}>
            <MemberFacingMembershipTier plan={toPreview(updates)} />
          </HeaderToggle>
          <View style={{height: barHeight}} />
        </ZorviContainer>
      </ZorviScrollView>
      <StickyBottomView
        buttonContainerStyle={styles.column}
        onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}
      >
        <View style={styles.bar}>
          <NewZorviButton
            busy={uiState === UiState.SAVE_PENDING}
            color={hasErrors ? paleButton : NewPalette.secondary.base}
            labelColor={hasErrors ? LightPalette.secondary.dark : undefined}
            label={t(tier ? 'memberships:saveMembershipTier' : 'memberships:createMembershipPlan')}
            onPress={() => void save()}
            size="large"
            testID={TestId.MembershipTierEdit_Save}
            width="100%"
          />
        </View>
      </StickyBottomView>
      <ZorviListMenu
        items={Object.entries(billingIntervals).map(([key, {labelKey}]) => ({
          key,
          label: t(labelKey),
          onPress: () => setValue('billingInterval', key as BillingInterval),
        }))}
        onDismiss={close}
        title={t('memberships:billingInterval')}
        titleTestID={TestId.MembershipTierEdit_BillingIntervalPicker_Title}
        visible={uiState === UiState.BILLING_INTERVAL_PICKER}
      />
      <CurrencySelector
        communityId={communityId}
        communityProfile={communityProfile}
        onDismiss={() => setIsChoosingCurrency(false)}
        visible={isChoosingCurrency}
      />
      <ResultToasts
        failureKey={failureKey}
        isNew={!tier}
        onClose={close}
        onLeave={leave}
        uiState={uiState}
      />
    </View>
  )
}

type ResultToastsProps = {
  failureKey: TextKey
  isNew: boolean
  onClose: () => void
  onLeave: () => void
  uiState: UiState
}

/** Full-screen messages: the plan was saved, saving failed, or a field can't be changed. */
function ResultToasts({failureKey, isNew, onClose, onLeave, uiState}: ResultToastsProps) {
  const {t} = useTranslation()
  return (
    <>
      <FullScreenToast
        Icon={CircleX}
        onDismiss={onClose}
        subtext={t(
          uiState === UiState.CANNOT_EDIT_INTERVAL
            ? 'memberships:toChangeBillingInterval'
            : 'memberships:toChangePrice',
        )}
        text={t('shared:cannotBeChanged')}
        visible={uiState === UiState.CANNOT_EDIT_INTERVAL || uiState === UiState.CANNOT_EDIT_PRICE}
      />
      <FullScreenToast
        Icon={CircleX}
        onDismiss={onClose}
        subtext={t(failureKey)}
        text={t('shared:genericErrorShort')}
        visible={uiState === UiState.SAVE_ERROR}
      />
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={onLeave}
        text={t(isNew ? 'memberships:membershipTierCreated' : 'memberships:membershipTierUpdated')}
        visible={uiState === UiState.SAVE_COMPLETE}
      />
    </>
  )
}

const paleButton = '#D4C2FF'

const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  column: {maxWidth: StyleConstants.COLUMN},
  form: {gap: 24, padding: StyleConstants.SPACING},
  screen: {flex: 1},
})
