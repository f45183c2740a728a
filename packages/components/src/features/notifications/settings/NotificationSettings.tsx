import Bell from 'lucide-react-native/icons/bell'
import Calendar from 'lucide-react-native/icons/calendar'
import Mail from 'lucide-react-native/icons/mail'
import MessageCircle from 'lucide-react-native/icons/message-circle'
import Sun from 'lucide-react-native/icons/sun'
import Users from 'lucide-react-native/icons/users'
import {useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserGroupSettings,
} from '@/model/auth/settings/userSettingsSelectors'
import {selectAllCommunityProfiles} from '@/model/groups/communitiesSelectors'
import {
  emailsAllEnabledSelector,
  isGroupSwitchedOn,
  type NotificationsRootState,
  selectSwitch,
} from '@/model/notifications/notificationSelectors'
import {
  updateCommunityNotificationSettings,
  updateNotificationSettings_Email,
  updateSwitch,
} from '@/model/notifications/notificationSettings'
import {
  notificationSwitches,
  type SwitchableChannel,
} from '@/model/notifications/notificationSwitches'
import {sortByName} from '@/translations/nameOrder'
import {useTranslation} from '@/translations/useTranslation'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Squircle} from '@/ui/cards/Squircle'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {useSavedSwitch} from '@/ui/forms/useSavedSwitch'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type NotificationSettingsProps = {
  /** Undefined while the permission is being read. */
  hasPermissions?: boolean
  onShowPrompt: () => void
}

export function NotificationSettings({hasPermissions, onShowPrompt}: NotificationSettingsProps) {
  const {t} = useTranslation()
  const interestedEventsText = t('notifications:eventUpdatesBody')
  const activeChatsText = t('notifications:newMessageBody')
  return (
    <>
      <Label Icon={Mail} text={t('invites:email')} />
      <SettingSwitch
        select={emailsAllEnabledSelector}
        setting="emailsAll"
        title={t('notifications:receiveEmailUpdates')}
        write={updateNotificationSettings_Email}
      />
      {hasPermissions && (
        <>
          <Section Icon={Users} text={t('shared:members')} />
          <PushSwitch channelId="communityNewMembers" title={t('notifications:newMembers')} />
          <Section Icon={MessageCircle} text={t('screenTitles:topics')} />
          <PushSwitch channelId="communityNewTopics" title={t('notifications:newTopics')} />
          <PushSwitch
            description={activeChatsText}
            channelId="chatsNewCommunityMessage"
            title={t('notifications:newMessages')}
          />
          <PushSwitch
            description={activeChatsText}
            channelId="chatsNewMembers"
            title={t('notifications:membersShowInterest')}
          />
          <PushSwitch channelId="chatsMentions" title={t('notifications:mentionsYou')} />
          <Section Icon={Calendar} text={t('screenTitles:events')} />
          <PushSwitch channelId="eventsNew" title={t('notifications:newEvents')} />
          <PushSwitch
            description={interestedEventsText}
            channelId="eventsUpdated"
            title={t('notifications:eventUpdates')}
          />
          <PushSwitch
            description={interestedEventsText}
            channelId="eventsDayOfReminder"
            title={t('notifications:eventReminders')}
          />
          <PushSwitch
            channelId="eventsWeeklyReminder"
            title={t('notifications:weeklyUpcomingEvents')}
          />
          <Groups />
        </>
      )}
      {hasPermissions === false && (
        <>
          <Section Icon={Bell} text={t('userSettings:pushNotifications')} />
          <ZorviTypography>
            {t('notifications:zorviNotificationsDisabled')}
            {'\u00a0'}
            <ZorviTypography color={NewPalette.secondary.base} onPress={onShowPrompt}>
              {t('notifications:tapHere')}
            </ZorviTypography>
          </ZorviTypography>
        </>
      )}
    </>
  )
}

type LabelProps = {Icon: ButtonIcon; text: string}

function Label({Icon, text}: LabelProps) {
  return (
    <View style={styles.label}>
      <Icon color={NewPalette.fg} size={24} />
      <ZorviTypography role="heading" variant="title2-semibold">
        {text}
      </ZorviTypography>
    </View>
  )
}

const Section = (props: LabelProps) => (
  <>
    <HorizontalSeparator />
    <Label {...props} />
  </>
)

type SwitchText = {description?: string; title: string}

const PushSwitch = ({channelId, ...text}: SwitchText & {channelId: SwitchableChannel}) => (
  <SettingSwitch
    {...text}
    select={selectSwitch(channelId)}
    setting={notificationSwitches[channelId].setting}
    write={(userId, isOn) => updateSwitch(userId, channelId, isOn)}
  />
)

type SettingSwitchProps = SwitchText & {
  select: (state: NotificationsRootState) => boolean
  /** The setting's name in analytics. */
  setting: string
  write: (userId: string, isOn: boolean) => Promise<void>
}

function SettingSwitch({description, select, setting, title, write}: SettingSwitchProps) {
  const logger = useLoggingService()
  const userId = useSelector(selectActiveUserId)
  const stored = useSelector(select)
  const [isOn, flip] = useSavedSwitch(stored, async enabled => {
    await saveSwitch(logger, enabled, {setting}, () => write(userId, enabled))
  })
  return (
    <SwitchControl
      description={description}
      onValue={flip}
      style={styles.row}
      title={title}
      value={isOn}
    />
  )
}

const saveSwitch = async (
  logger: ReturnType<typeof useLoggingService>,
  isOn: boolean,
  properties: Record<string, string>,
  write: () => Promise<void>,
) => {
  logger.logEvent(
    isOn
      ? AnalyticsEvent.NotificationSettings_Enabled
      : AnalyticsEvent.NotificationSettings_Disabled,
    properties,
  )
  try {
    await write()
  } catch (error) {
    logger.logError(error, 'error updating event notification setting', properties)
    throw error
  }
}

function Groups() {
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const profiles = useSelector(selectAllCommunityProfiles)
  const {t} = useTranslation()
  const sorted = useMemo(
    () => sortByName(communityIds, id => profiles[id]?.communityName),
    [communityIds, profiles],
  )
  if (sorted.length === 0) return null
  return (
    <>
      <Section Icon={Sun} text={t('groupDiscovery:groups')} />
      <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
        {t('notifications:controlByGroup')}
      </ZorviTypography>
      {sorted.map(id => (
        <CommunitySwitch communityId={id} key={id} />
      ))}
    </>
  )
}

function CommunitySwitch({communityId}: {communityId: string}) {
  const logger = useLoggingService()
  const profile = useSelector(selectAllCommunityProfiles)[communityId]
  const settings = useSelector(selectActiveUserGroupSettings)[communityId]?.notificationSettings
  const userId = useSelector(selectActiveUserId)
  const [isOn, flip] = useSavedSwitch(isGroupSwitchedOn(settings), async enabled => {
    await saveSwitch(logger, enabled, {communityId, setting: 'communityNotification'}, () =>
      updateCommunityNotificationSettings({communityId, enabled, userId}),
    )
  })
  if (!profile) return null
  return (
    <SwitchControl
      LeftComponent={
        <View style={styles.groupIcon}>
          <Squircle imageUri={profile.iconUrl} label={profile.communityName} size={40} />
        </View>
      }
      onValue={flip}
      style={styles.row}
      testID={TestId.Inbox_CommunityNotificationToggle}
      title={profile.communityName ?? ''}
      value={isOn}
    />
  )
}

const styles = StyleSheet.create({
  groupIcon: {marginRight: StyleConstants.SPACING / 2},
  label: {alignItems: 'center', flexDirection: 'row', gap: 8, marginBottom: 8},
  row: {marginBottom: 8, minHeight: 48},
})
