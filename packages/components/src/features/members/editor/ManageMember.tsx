import Search from 'lucide-react-native/icons/search'
import {use, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {MembershipPlanChooser} from '@/features/paidMembership/assignment/MembershipPlanChooser'
import {FreeTrialOverride} from '@/features/paidMembership/requests/FreeTrialOverride'
import {RoleSelector} from '@/features/roles/picker/RoleSelector'
import {useVisibleRoles} from '@/features/roles/useVisibleRoles'
import {refusalKey} from '@/model/data/calls/refusals'
import {selectCommunityMembersForCommunityId} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {CommunityMemberRecord} from '@/model/groups/communityRecords'
import {selectActiveUserIsAdminInCommunityId} from '@/model/members/memberSelectors'
import {useUserProfileDetailsQuery} from '@/model/members/profile/userProfileDetails'
import {usePlanListeners} from '@/model/payments/plans/usePlanListeners'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {KeyboardAwareScrollView} from '@/ui/keyboard/keyboardViews'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {useIfStillOpen} from '@/ui/overlays/layers/sendingOverlay'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {RemovalRows} from './RemovalRows'
import {applyTicks, findRoleChanges, toRoleTicks, type RoleTicks} from './roleTicks'
import {type MemberForm, useSaveMember} from './useSaveMember'

type ManageMemberProps = {
  memberId: string
  onDismiss: () => void
  onTicksChange: (ticks: RoleTicks) => void
  ticks: RoleTicks
}

const noRoles: string[] = []
const noMember: CommunityMemberRecord = {}
const noAlert = ['', '']

export function ManageMember({memberId, onDismiss, onTicksChange, ticks}: ManageMemberProps) {
  const {t} = useTranslation()
  const {top} = useSafeAreaInsets()
  const {communityId} = use(CommunityContext)
  const isAdmin = useSelector((state: RootState) =>
    selectActiveUserIsAdminInCommunityId(state, communityId),
  )
  const member = useSelector(
    (state: RootState) => selectCommunityMembersForCommunityId(state, communityId)[memberId],
  )
  const roles = useVisibleRoles(communityId)
  const details = useUserProfileDetailsQuery(communityId, memberId)
  const memberRoleIds = details.data?.roleIds
  const saveMember = useSaveMember(memberId)
  const [failure, setFailure] = useState(noAlert)
  usePlanListeners(communityId)

  const {ambassadorStatus, title = ''} = member ?? noMember
  const roleChanges = findRoleChanges(memberRoleIds ?? noRoles, ticks)
  const form = useRecordForm<MemberForm>({
    onSaveError: error =>
      setFailure([
        t('shared:genericErrorShort'),
        t(refusalKey(error) ?? 'shared:tryAgainOrContact'),
      ]),
    record: {isRep: Boolean(ambassadorStatus), title},
    save: changes =>
      saveMember(changes, roleChanges, {
        ambassadorStatus: ambassadorStatus ?? null,
        rolesReadAt: details.data?.rolesReadAt,
        title,
      }),
  })
  const closeIfOpen = useIfStillOpen(() => {
    onTicksChange({})
    onDismiss()
  })
  if (!isAdmin || !form.values) return null

  const submit = async () => {
    if (await form.submit()) closeIfOpen()
  }
  return (
    <>
      <LeaveGuard
        {...form.guard}
        hasUnsavedChanges={form.guard.hasUnsavedChanges || Object.keys(roleChanges).length > 0}
      />
      <View style={[styles.column, styles.header, {paddingTop: top + StyleConstants.SPACING}]}>
        <ZorviTypography role="heading" style={styles.heading} variant="title1-semibold">
          {t('members:manageMember')}
        </ZorviTypography>
        <NewZorviButton
          busy={form.isSaving}
          label={t('shared:save')}
          onPress={submit}
          testID={TestId.ManageMember_Save}
        />
      </View>
      <KeyboardAwareScrollView
        contentContainerStyle={[styles.column, styles.content]}
        keyboardShouldPersistTaps="handled"
        testID={TestId.UserProfile_ScrollView}
      >
        {member && (
          <View style={styles.field}>
            <NewZorviTextInput
              label={t('shared:title')}
              maxLength={40}
              onChangeText={newTitle => form.setValue('title', newTitle)}
              placeholder={t('members:titleHelperText')}
              value={form.values.title}
            />
            <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
              {t('members:visibleOntheMembersProfile')}
            </ZorviTypography>
          </View>
        )}
        <MembershipPlanChooser memberId={memberId} />
        <FreeTrialOverride memberId={memberId} />
        <HorizontalSeparator size={0} />
        <View style={styles.field}>
          <ZorviTypography variant="body1-medium">{t('roles:title')}</ZorviTypography>
          <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
            {t('members:grantRole')}
          </ZorviTypography>
          {/* Shown once the member's roles have loaded: an earlier choice would remove them. */}
          {memberRoleIds ? (
            <RoleSelector
              Icon={Search}
              communityId={communityId}
              onChange={chosenIds =>
                onTicksChange(
                  toRoleTicks(chosenIds, {
                    heldIds: memberRoleIds,
                    offeredIds: roles.map(({id}) => id),
                  }),
                )
              }
              testID={TestId.ManageMember_RoleSelector}
              title={t('roles:title')}
              value={applyTicks(memberRoleIds, ticks)}
            />
          ) : details.isError ? (
            <RetryNote isBusy={details.isFetching} onRetry={() => void details.refetch()} />
          ) : (
            <Spinner />
          )}
        </View>
        {member && (
          <>
            <HorizontalSeparator size={0} />
            <SwitchControl
              description={t('members:addMemberToGroup')}
              onValue={isRep => form.setValue('isRep', isRep)}
              title={t('members:groupRep')}
              value={form.values.isRep}
            />
            <RemovalRows memberId={memberId} onDismiss={onDismiss} />
          </>
        )}
      </KeyboardAwareScrollView>
      <ZorviAlert onDismiss={() => setFailure(noAlert)} text={failure} />
    </>
  )
}

const styles = StyleSheet.create({
  column: {alignSelf: 'center', maxWidth: StyleConstants.BREAKPOINT_XS, width: '100%'},
  content: {gap: 1.5 * StyleConstants.SPACING, padding: StyleConstants.SPACING},
  field: {gap: 8},
  header: {
    ...ViewStyles.Row,
    borderBottomColor: NewPalette.grey[100],
    borderBottomWidth: 1,
    padding: StyleConstants.SPACING,
  },
  heading: {flex: 1},
})
