import Banknote from 'lucide-react-native/icons/banknote'
import CalendarDays from 'lucide-react-native/icons/calendar-days'
import Search from 'lucide-react-native/icons/search'
import Sprout from 'lucide-react-native/icons/sprout'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {RoleSelector} from '@/features/roles/picker/RoleSelector'
import {longestLeaderMessage, type MembershipType} from '@/model/payments/membershipRecords'
import {selectActiveGroupActiveMembershipPlans} from '@/model/payments/plans/planSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {ZorviContextualMenuSelector} from '@/ui/choices/ZorviContextualMenuSelector'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {isInPlan, readTrialDays} from './launchRules'

type FieldProps<Value> = {onChange: (value: Value) => void; value: Value}

/** Selects whether members have to pay or can choose to. */
export function MembershipTierType({onChange, value}: FieldProps<MembershipType>) {
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(false)
  const types = {
    required: {
      Icon: Banknote,
      description: t('memberships:membersPayToJoin'),
      testID: TestId.PaidMembershipType_DuesRequired,
      title: t('memberships:duesRequired'),
    },
    supporting: {
      Icon: Sprout,
      description: t('memberships:groupIsFreeToJoin'),
      subText: t('memberships:zorviPromoteMembership'),
      testID: TestId.PaidMembershipType_Supporting,
      title: t('memberships:supporting'),
    },
  }
  const {Icon, description, title} = types[value]
  return (
    <View style={styles.field}>
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('memberships:membershipType')}
      </ZorviTypography>
      <ZorviTextListItem
        Icon={Icon}
        description={description}
        onPress={() => setTimeout(() => setIsOpen(true), 100)}
        testID={TestId.PaidMembershipType_Open}
        title={title}
      />
      <ZorviContextualMenuSelector
        context="membershipType"
        items={types}
        onChange={onChange}
        onDismiss={() => setIsOpen(false)}
        title={t('memberships:membershipType')}
        value={value}
        visible={isOpen}
      />
    </View>
  )
}

/** Sets the length of the free trial for new members. */
export function PaidMembershipFreeTrial({onChange, value}: FieldProps<number>) {
  const {t} = useTranslation()
  const [isSwitchedOn, setIsSwitchedOn] = useState(false)
  const isOn = isSwitchedOn || value > 0
  const toggle = (isNowOn: boolean) => {
    setIsSwitchedOn(isNowOn)
    if (!isNowOn) onChange(0)
  }
  return (
    <View style={styles.field}>
      <SwitchControl
        description={t('memberships:allowMembersToTry')}
        onValue={toggle}
        testID={TestId.PaidMembershipType_SetFreeTrial}
        title={t('memberships:freeTrialPeriod')}
        value={isOn}
      />
      {isOn && (
        <NewZorviTextInput
          LeftIcon={CalendarDays}
          accessibilityLabel={t('memberships:freeTrialDurationLabel')}
          inputMode="numeric"
          maxLength={2}
          onChangeText={text => {
            // Keeps the field visible while it is empty, so that another number can be entered.
            setIsSwitchedOn(true)
            onChange(readTrialDays(text))
          }}
          placeholder={t('memberships:freeTrialDurationLabel')}
          testID={TestId.PaidMembershipType_FreeTrialDurationInput}
          value={value > 0 ? String(value) : ''}
        />
      )}
      {isOn && value === 0 && (
        <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
          {t('memberships:freeTrialNeedsDays')}
        </ZorviTypography>
      )}
    </View>
  )
}

type LeaderMessageCardProps = FieldProps<string> & {messageValid: boolean; visible: boolean}

/** Edits the message that asks members for their support. */
export function LeaderMessageCard({
  messageValid,
  onChange,
  value,
  visible,
}: LeaderMessageCardProps) {
  const {t} = useTranslation()
  if (!visible) return null
  return (
    <View style={styles.field}>
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('memberships:messageMotivation')}
      </ZorviTypography>
      <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
        {t('memberships:zorviHelpConvinceMember')}
      </ZorviTypography>
      <NewZorviTextInput
        accessibilityLabel={t('memberships:messageMotivation')}
        error={!messageValid}
        maxHeight={240}
        maxLength={longestLeaderMessage}
        multiline
        numberOfLines={8}
        onChangeText={onChange}
        placeholder={t('shared:example', {example: t('memberships:defaultLeaderMessage')})}
        testID={TestId.PaidMembershipType_LeaderMessageInput}
        value={value}
      />
      <View style={styles.underField}>
        <ZorviTypography color={NewPalette.error.base} variant="body2-regular">
          {messageValid ? '' : t('memberships:messageError')}
        </ZorviTypography>
        <ZorviTypography
          color={messageValid ? NewPalette.grey[500] : NewPalette.error.base}
          variant="body2-regular"
        >
          {`${value.length}/${longestLeaderMessage}`}
        </ZorviTypography>
      </View>
    </View>
  )
}

type ExemptionsProps = {
  onChange: (roleIds: string[]) => void
  /** Undefined while the group's roles are loading. */
  roleIds: readonly string[] | undefined
}

/** Selects the roles that are exempt from paying. */
export function Exemptions({onChange, roleIds}: ExemptionsProps) {
  const {t} = useTranslation()
  const plans = useSelector(selectActiveGroupActiveMembershipPlans)
  return (
    <View style={styles.field}>
      <ZorviTypography role="heading" variant="body1-semibold">
        {t('roles:exemptions')}
      </ZorviTypography>
      <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
        {t('roles:doNotNeedToPay')}
      </ZorviTypography>
      {roleIds ? (
        <RoleSelector
          Icon={Search}
          onChange={onChange}
          title={t('roles:exemptions')}
          value={roleIds}
        />
      ) : (
        <Spinner />
      )}
      {roleIds && isInPlan(roleIds, plans) && (
        <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
          {t('roles:doNotNeedToPayExcept')}
        </ZorviTypography>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  field: {gap: StyleConstants.SPACING / 2},
  underField: {...ViewStyles.Row, justifyContent: 'space-between'},
})
