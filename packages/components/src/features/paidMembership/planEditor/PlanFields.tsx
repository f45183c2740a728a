import CalendarDays from 'lucide-react-native/icons/calendar-days'
import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ClipboardCheck from 'lucide-react-native/icons/clipboard-check'
import Eye from 'lucide-react-native/icons/eye'
import EyeOff from 'lucide-react-native/icons/eye-off'
import Plus from 'lucide-react-native/icons/plus'
import Zap from 'lucide-react-native/icons/zap'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {PriceInput} from '@/features/payments/money/PriceInput'
import {RoleSelector} from '@/features/roles/picker/RoleSelector'
import {longestPlanDescription} from '@/model/payments/membershipRecords'
import {readPrice} from '@/model/payments/money/priceText'
import {useTranslation} from '@/translations/useTranslation'
import {SelectButton} from '@/ui/choices/SelectButton'
import {NewZorviSelect} from '@/ui/choices/NewZorviSelect'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {billingIntervals, type PlanForm} from './planForm'

/** Rounds to whole currency units. The field keeps the typed text until it loses focus. */
const readWholePrice = (text: string) => Math.round(readPrice(text))

type PlanFieldsProps = {
  /** Validation errors; empty until the first attempt to save. */
  errors: {initiationFee: string; name: boolean; price: string}
  isIntervalOpen: boolean
  /** Price and billing interval of an existing plan can't be changed. */
  isExisting: boolean
  onInterval: () => void
  onLockedPrice: () => void
  setValue: <Field extends keyof PlanForm>(field: Field, value: PlanForm[Field]) => void
  values: PlanForm
}

export function PlanFields({
  errors,
  isIntervalOpen,
  isExisting,
  onInterval,
  onLockedPrice,
  setValue,
  values,
}: PlanFieldsProps) {
  const {t} = useTranslation()
  const {exampleKey, labelKey} = billingIntervals[values.billingInterval]
  return (
    <>
      <Section title={t('memberships:visibilityTitle')}>
        <NewZorviSelect
          onChange={isVisible => setValue('userVisible', isVisible)}
          options={[
            {
              Icon: Eye,
              label: t('shared:visibleToMembers'),
              subLabel: t('memberships:visibleToMembersHelperText'),
              testID: TestId.MembershipTierEdit_VisibleToMembers_ToggleOn,
              value: true,
            },
            {
              Icon: EyeOff,
              label: t('shared:hiddenToMembers'),
              subLabel: t('memberships:planIsOnlyVisibleToAdmins'),
              testID: TestId.MembershipTierEdit_VisibleToMembers_ToggleOff,
              value: false,
            },
          ]}
          testID={TestId.MembershipTierEdit_VisibleToMembers_Toggle}
          title={t('memberships:visibilityTitle')}
          value={values.userVisible}
        />
      </Section>
      <Section title={t('memberships:adminApprovalTitle')}>
        <NewZorviSelect
          onChange={requiresApproval => setValue('requiresApproval', requiresApproval)}
          options={[
            {
              Icon: Zap,
              label: t('memberships:noApprovalRequired'),
              subLabel: t('memberships:noApprovalRequiredHelperText'),
              testID: TestId.MembershipTierEdit_ApprovalRequired_ToggleOff,
              value: false,
            },
            {
              Icon: ClipboardCheck,
              label: t('memberships:approvalRequired'),
              subLabel: t('memberships:approvalRequiredHelperText'),
              testID: TestId.MembershipTierEdit_ApprovalRequired_ToggleOn,
              value: true,
            },
          ]}
          testID={TestId.MembershipTierEdit_ApprovalRequired_Toggle}
          title={t('memberships:adminApprovalTitle')}
          value={values.requiresApproval}
        />
      </Section>
      <NewZorviTextInput
        error={errors.name}
        label={t('memberships:membershipTierNamePlaceholder')}
        onChangeText={name => setValue('name', name)}
        placeholder={t('memberships:membershipTierNameHelperText')}
        returnKeyType="next"
        testID={TestId.MembershipTierEdit_NameInput}
        value={values.name}
      />
      <NewZorviTextInput
        label={t('memberships:membershipDescription')}
        maxLength={longestPlanDescription}
        multiline
        onChangeText={description => setValue('description', description)}
        placeholder={t('memberships:membershipDescriptionHelperText')}
        testID={TestId.MembershipTierEdit_DescriptionInput}
        value={values.description}
      />
      <PriceInput
        context="membership"
        disabled={isExisting}
        error={errors.price}
        helperText={t('memberships:membershipPriceHelperText')}
        label={t('memberships:membershipPrice')}
        onChange={text => setValue('price', readWholePrice(text))}
        onFocus={isExisting ? onLockedPrice : undefined}
        placeholder={t('memberships:setMembershipPrice')}
        testID={TestId.MembershipTierEdit_PriceInput}
        value={values.price || isExisting ? values.price : undefined}
      />
      <View style={styles.fee}>
        <SwitchControl
          description={t('memberships:initiationFeeHelperText2')}
          onValue={isOn => setValue('hasInitiationFee', isOn)}
          testID={
            TestId[
              values.hasInitiationFee
                ? 'MembershipTierEdit_InitiationFee_ToggleOn'
                : 'MembershipTierEdit_InitiationFee_ToggleOff'
            ]
          }
          title={t('memberships:initiationFeeTitle')}
          value={values.hasInitiationFee}
        />
        {values.hasInitiationFee && (
          <PriceInput
            context="membership"
            error={errors.initiationFee}
            onChange={text => setValue('initiationFee', readWholePrice(text))}
            placeholder={t('memberships:setInitiationFee')}
            showFeeBreakdown={false}
            testID={TestId.MembershipTierEdit_InitiationFeeInput}
            value={values.initiationFee || undefined}
          />
        )}
      </View>
      <Section title={t('memberships:billingInterval')}>
        <SelectButton
          isOpen={isIntervalOpen}
          name={[t('memberships:billingInterval'), t(labelKey)]}
          onOpen={onInterval}
          style={styles.interval}
          testID={TestId.MembershipTierEdit_BillingIntervalPicker_Open}
        >
          <CalendarDays color={NewPalette.grey[950]} size={16} />
          <ZorviTypography style={styles.intervalLabel}>{t(labelKey)}</ZorviTypography>
          <ChevronDown color={NewPalette.grey[950]} size={24} />
        </SelectButton>
        <ZorviTypography color={NewPalette.grey[500]} variant="caption-regular">
          {t(exampleKey)}
        </ZorviTypography>
      </Section>
      <Section title={t('roles:title')}>
        <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
          {t('roles:addRoleDescription')}
        </ZorviTypography>
        <RoleSelector
          Icon={Plus}
          description={t('roles:selectRole')}
          onChange={roleIds => setValue('roleIds', roleIds)}
          testID={TestId.RoleSelector_Open}
          title={t('roles:title')}
          value={values.roleIds}
          withoutAdmins
        />
      </Section>
    </>
  )
}

const Section = ({children, title}: {children: ReactNode; title: string}) => (
  <View style={styles.section}>
    <ZorviTypography color={NewPalette.grey[990]} role="heading" variant="body1-medium">
      {title}
    </ZorviTypography>
    {children}
  </View>
)

const styles = StyleSheet.create({
  fee: {gap: 12},
  interval: {
    ...ViewStyles.Row,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    gap: 12,
    minHeight: 48,
    paddingHorizontal: StyleConstants.SPACING,
  },
  intervalLabel: {flex: 1},
  section: {gap: 8},
})
