import EyeOff from 'lucide-react-native/icons/eye-off'
import Globe from 'lucide-react-native/icons/globe'
import User from 'lucide-react-native/icons/user'
import Users from 'lucide-react-native/icons/users'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {textSeparator} from '@/translations/textSeparator'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviSelect} from '@/ui/choices/NewZorviSelect'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {type EventForm, EventPermissionKey} from '../eventForm'
import {EditEventInvitedRoles} from './EditEventInvitedRoles'

type PermissionsProps = Pick<EventForm, 'requiresCommunitySignUp' | 'visibility'> & {
  hasCollaborators: boolean
  isManualApproval: boolean
  onSignUp: (isRequired: boolean) => void
  onVisibility: (visibility: EventForm['visibility']) => void
}

/** Who may register, and who can see the event. */
export function EditEventPermissions(props: PermissionsProps) {
  const {isManualApproval, onVisibility, visibility} = props
  const {communityProfile} = useContext(CommunityContext)
  const {t} = useTranslation()
  const isPrivate = communityProfile?.isPrivate ?? false
  const {MEMBERS_ONLY, PUBLIC, ROLE_RESTRICTED} = EventPermissionKey
  const discoverable = t('permissions:DiscoverableOnSearch')
  return (
    <View style={styles.field}>
      <ZorviTypography role="heading" variant="title2-semibold">
        {t('adminSettings:permissions')}
      </ZorviTypography>
      <ZorviTypography aria-hidden variant="body1-medium">
        {t('permissions:signUpAccess')}
      </ZorviTypography>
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
      <ZorviTypography aria-hidden style={styles.nextLabel} variant="body1-medium">
        {t('permissions:visibility')}
      </ZorviTypography>
      <NewZorviSelect<EventPermissionKey>
        onChange={key => {
          if (key !== visibility.key) onVisibility({key, roleIds: []})
        }}
        options={[
          {
            Icon: Globe,
            disabled: isPrivate,
            label: t('permissions:public'),
            subLabel: isPrivate
              ? discoverable + textSeparator() + t('permissions:DiscoverableOnSearchNotSelectable')
              : t('permissions:discoverableOnSearchSentence'),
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
        <EditEventInvitedRoles
          onSelectedRolesSave={roleIds => onVisibility({...visibility, roleIds})}
          selectedRoles={visibility.roleIds}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({field: {gap: 8}, nextLabel: {marginTop: 16}})
