import CalendarSync from 'lucide-react-native/icons/calendar-sync'
import EyeOff from 'lucide-react-native/icons/eye-off'
import Globe from 'lucide-react-native/icons/globe'
import User from 'lucide-react-native/icons/user'
import Users from 'lucide-react-native/icons/users'
import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {NewZorviSelect} from '../../ui/inputs/NewZorviSelect'
import {NewZorviTextInput} from '../../ui/inputs/NewZorviTextInput'
import {SwitchControl} from '../../ui/inputs/SwitchControl'
import {NewPalette} from '../../ui/look/palette'
import {TestId} from '../../ui/testIds/TestId'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'
import {useCommunityStateQuery} from '../data/useCommunityStateQuery'
import {CommunityContext} from '../groups/CommunityContext'
import {RolesWrappingList} from '../roles/pills/RolesWrappingList'
import {RoleSelector} from '../roles/picker/RoleSelector'
import {type EventForm, EventPermissionKey} from './eventForm'

const longestQuestion = 120

export function EventRepeat({onChange, value}: {onChange: (weeks: number) => void; value: number}) {
  const {t} = useTranslation()
  return (
    <View style={styles.field}>
      <SwitchControl
        description={t('events:repeatEvent')}
        onValue={isOn => onChange(isOn ? 1 : 0)}
        testID="EditEvent_Repeat"
        title={t('events:recurring')}
        value={value > 0}
      />
      {value > 0 && (
        <NewZorviSelect
          onChange={weeks => onChange(Number(weeks))}
          options={[
            {Icon: CalendarSync, label: t('events:weekly'), value: '1'},
            {Icon: CalendarSync, label: t('events:everyOtherWeek'), value: '2'},
          ]}
          title={t('events:recurring')}
          value={String(value)}
        />
      )}
    </View>
  )
}

export function EventQuestion({
  onChange,
  value,
}: {
  onChange: (question: EventForm['question']) => void
  value: EventForm['question']
}) {
  const {t} = useTranslation()
  const {isOn, text} = value
  return (
    <View style={styles.field}>
      <SwitchControl
        description={t('events:attendeeQuestionsSubtitle')}
        onValue={isAsked => onChange({isOn: isAsked, text})}
        testID={
          isOn
            ? TestId.EditEvent_AttendeeQuestions_ToggleOff
            : TestId.EditEvent_AttendeeQuestions_ToggleOn
        }
        title={t('events:attendeeQuestionsTitle')}
        value={isOn}
      />
      {isOn && (
        <>
          <NewZorviTextInput
            accessibilityLabel={t('events:attendeeQuestionsTitle')}
            maxLength={longestQuestion}
            multiline
            onChangeText={question => onChange({isOn, text: question})}
            placeholder={t('events:attendeeQuestionsPlaceholder')}
            testID="EditEvent_AttendeeQuestion"
            value={text}
          />
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {t('events:attendeeQuestionsExample')}
          </ZorviTypography>
        </>
      )}
    </View>
  )
}

export function EventWaitlist({
  onChange,
  value,
}: {
  onChange: (sizeLimit: number | null) => void
  value: number | null
}) {
  const {t} = useTranslation()
  const [isOpen, setIsOpen] = useState(Boolean(value))
  const toggle = (isOn: boolean) => {
    setIsOpen(isOn)
    if (!isOn) onChange(null)
  }
  const isOn = isOpen || Boolean(value)
  return (
    <View style={styles.field}>
      <SwitchControl
        description={t('events:limitSize')}
        onValue={toggle}
        testID={
          isOn ? TestId.EditEvent_Restrictions_ToggleOff : TestId.EditEvent_Restrictions_ToggleOn
        }
        title={t('events:waitlist')}
        value={isOn}
      />
      {isOn && (
        <>
          <NewZorviTextInput
            LeftIcon={User}
            inputMode="numeric"
            label={t('events:sizeLimit')}
            maxLength={3}
            onChangeText={text =>
              onChange(Math.abs(Number.parseInt(text.normalize('NFKC'), 10)) || null)
            }
            placeholder={t('events:sizeLimitPlaceholder')}
            testID="EditEvent_SizeLimit"
            value={value ? String(value) : ''}
          />
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {t('events:sizeLimitDescription')}
          </ZorviTypography>
        </>
      )}
    </View>
  )
}

type PermissionsProps = Pick<EventForm, 'requiresCommunitySignUp' | 'visibility'> & {
  hasCollaborators: boolean
  isManualApproval: boolean
  onSignUp: (isRequired: boolean) => void
  onVisibility: (visibility: EventForm['visibility']) => void
}

/** Who may register, and who sees the event at all. */
export function EventPermissions(props: PermissionsProps) {
  const {isManualApproval, onVisibility, visibility} = props
  const {communityId, communityProfile} = useContext(CommunityContext)
  const roles = useCommunityStateQuery({communityId}).data?.communityRoles ?? []
  const {t} = useTranslation()
  const isPrivate = communityProfile?.isPrivate ?? false
  const {MEMBERS_ONLY, PUBLIC, ROLE_RESTRICTED} = EventPermissionKey
  const discoverable = t('permissions:DiscoverableOnSearch')
  return (
    <View style={styles.field}>
      <ZorviTypography variant="body1-medium">{t('permissions:signUpAccess')}</ZorviTypography>
      <NewZorviSelect
        onChange={props.onSignUp}
        options={[
          {
            Icon: Users,
            label: t(
              isManualApproval
                ? 'permissions:newAttendeesRequestToJoin'
                : 'permissions:newAttendeesAddedToGroup',
            ),
            subLabel: t(
              isManualApproval
                ? 'permissions:newAttendeesMustRequestToJoin'
                : 'permissions:newAttendeesMustJoinGroup',
            ),
            value: true,
          },
          {
            Icon: User,
            label: t('permissions:eventOnly'),
            subLabel: t('permissions:newAttendeesCanJoinWithoutJoiningGroup'),
            value: false,
          },
        ]}
        title={t('permissions:signUpAccess')}
        value={props.requiresCommunitySignUp}
      />
      <ZorviTypography variant="body1-medium">{t('permissions:visibility')}</ZorviTypography>
      <NewZorviSelect<EventPermissionKey>
        onChange={key => onVisibility({...visibility, key})}
        options={[
          {
            Icon: Globe,
            disabled: isPrivate,
            label: t('permissions:public'),
            subLabel: isPrivate
              ? `${discoverable} ${t('permissions:DiscoverableOnSearchNotSelectable')}`
              : `${discoverable}.`,
            testID: TestId.EditEvent_Visibility_Public,
            value: PUBLIC,
          },
          {
            Icon: Users,
            label: t('events:membersOnly'),
            subLabel: t('events:onlyPublishedToGroup'),
            value: MEMBERS_ONLY,
          },
          {
            Icon: EyeOff,
            disabled: props.hasCollaborators,
            label: t('shared:private'),
            subLabel: t('permissions:visibleToSelectedRoles'),
            testID: TestId.EditEvent_Visibility_Private,
            value: ROLE_RESTRICTED,
          },
        ]}
        testID={TestId.EditEvent_Visibility}
        title={t('permissions:visibility')}
        value={visibility.key}
      />
      {visibility.key === ROLE_RESTRICTED && (
        <>
          <RoleSelector
            description={t('roles:selectRole')}
            onChange={roleIds => onVisibility({...visibility, roleIds})}
            testID={TestId.EditEvent_InviteRoleButton}
            title={t('roles:title')}
            value={visibility.roleIds}
          />
          <RolesWrappingList
            context="privateEventRoleSelector"
            data={roles.filter(({id}) => visibility.roleIds.includes(id))}
          />
        </>
      )}
    </View>
  )
}

const styles = StyleSheet.create({field: {gap: 8}})
