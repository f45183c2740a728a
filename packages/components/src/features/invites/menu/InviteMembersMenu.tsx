import Contact from 'lucide-react-native/icons/contact'
import Copy from 'lucide-react-native/icons/copy'
import Mail from 'lucide-react-native/icons/mail'
import QrCode from 'lucide-react-native/icons/qr-code'
import Share from 'lucide-react-native/icons/share'
import Share2 from 'lucide-react-native/icons/share-2'
import {useContext, useEffect, useEffectEvent} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {EventRecord} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useVisibleRolesAttachedToEvent} from '@/model/events/useVisibleRolesAttachedToEvent'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {hasAddressBook} from '@/model/invites/contacts/addressBook'
import {useContactsPermissions} from '@/model/invites/contacts/useContactsPermissions'
import {isJapanese} from '@/translations/isJapanese'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {useDemo} from '@/ui/demo/DemoContext'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {ModalContext} from '@/ui/overlays/layers/modalContext'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {InviteRecommendations} from '../recommendations/InviteRecommendations'
import {InviteActionButton} from './InviteActionButton'
import {InviteWindows} from './InviteWindows'
import {type InviteChannels, useInviteChannels} from './useInviteChannels'

type InviteMembersMenuProps = {context: string; onDismiss: () => void; visible: boolean}

/** All channels to invite people to the open event, or otherwise to the group. */
export function InviteMembersMenu({context, onDismiss, visible}: InviteMembersMenuProps) {
  const logger = useLoggingService()
  const {isDemo, showFeatureDisabledAlert} = useDemo()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const [{event, eventId}] = useContext(ActiveEventContext)
  const channels = useInviteChannels({
    communityProfile,
    context,
    event,
    inviteType: event ? 'event' : 'member',
  })
  const {generateLink, isReady} = channels

  const {t} = useTranslation()
  const refuseInDemo = useEffectEvent(() => {
    onDismiss()
    showFeatureDisabledAlert()
  })
  useEffect(() => {
    if (visible && isDemo) refuseInDemo()
  }, [isDemo, visible])

  const hasTarget = communityProfile !== null || event !== null
  useEffect(() => {
    // If this fails, the buttons stay busy. Opening the menu again retries it.
    if (visible && hasTarget && !isReady) generateLink().catch(() => undefined)
  }, [generateLink, hasTarget, isReady, visible])

  useEffect(() => {
    if (visible) logger.logEvent(AnalyticsEvent.INVITE_MENU, {context, eventId})
  }, [context, eventId, logger, visible])

  // Opening the profile of a recommended person also closes the menu.
  const menu = {close: onDismiss, hasOpened: true}
  return (
    <>
      <ZorviContextualMenu
        accessibilityLabel={t('invites:invite')}
        contentStyle={styles.content}
        onDismiss={onDismiss}
        visible={visible}
      >
        <ZorviTypography role="heading" variant="title1-semibold">
          {t('invites:invite')}
        </ZorviTypography>
        <WhoCanOpen event={event} />
        <ModalContext value={menu}>
          <Recommended context={context} />
        </ModalContext>
        <Buttons
          channels={channels}
          entityName={event?.name || communityProfile?.communityName || ''}
          onDismiss={onDismiss}
        />
      </ZorviContextualMenu>
      <ModalContext value={menu}>
        <InviteWindows
          channels={channels}
          communityId={communityId}
          context={context}
          event={event}
        />
      </ModalContext>
    </>
  )
}

/** Tells the user which roles can open the link of a private event. */
function WhoCanOpen({event}: {event: EventRecord | null}) {
  const {t} = useTranslation()
  const {data: communityState} = useCommunityStateQuery({communityId: event?.communityId ?? ''})
  const roles = useVisibleRolesAttachedToEvent({communityState, event})
  if (!roles) return null
  const names = roles.map(({name}) => name).join(isJapanese() ? '、' : ', ')
  return (
    <ZorviTypography testID="invite-menu-who-can-open">
      {names ? t('invites:privateEventRoles', {roles: names}) : t('invites:privateEvent')}
    </ZorviTypography>
  )
}

function Recommended({context}: {context: string}) {
  const {t} = useTranslation()
  const {hasPermissions} = useContactsPermissions({enabled: true})
  return hasPermissions ? (
    <InviteRecommendations
      FooterComponent={<HorizontalSeparator size={0} />}
      context={context}
      title={t('invites:recommended')}
    />
  ) : null
}

const isWeb = Platform.OS === 'web'

const emailLink = {
  cta: <ZorviTypography color={NewPalette.secondary.base} variant="body2-semibold" />,
}

type ButtonsProps = {channels: InviteChannels; entityName: string; onDismiss: () => void}

function Buttons({channels, entityName, onDismiss}: ButtonsProps) {
  const {t} = useTranslation()
  const {busyChannel, isReady} = channels
  return (
    <>
      <View style={styles.buttons}>
        <InviteActionButton
          Icon={Copy}
          backgroundColor={NewPalette.secondary.base}
          busy={!isReady || busyChannel === 'copy'}
          iconColor={NewPalette.white}
          label={t('shared:copy')}
          onPress={async () => {
            if (await channels.copy()) onDismiss()
          }}
          testID={TestId.InviteMenu_Copy}
        />
        {isWeb ? (
          <InviteActionButton
            Icon={Mail}
            busy={!isReady}
            label={t('invites:email')}
            onPress={channels.email}
            testID={TestId.InviteMenu_Email}
          />
        ) : (
          <InviteActionButton
            Icon={Platform.OS === 'android' ? Share2 : Share}
            busy={!isReady || busyChannel === 'share'}
            label={t('shared:share')}
            onPress={() =>
              void channels.share(t('groupAppearance:shareTitle', {communityName: entityName}))
            }
            testID={TestId.InviteMenu_Share}
          />
        )}
        {hasAddressBook() && (
          <InviteActionButton
            Icon={Contact}
            busy={!isReady}
            label={t('invites:contacts')}
            onPress={channels.openContacts}
            testID={TestId.InviteMenu_Contacts}
          />
        )}
        <InviteActionButton
          Icon={QrCode}
          busy={!isReady || busyChannel === 'qr'}
          label={t('invites:qr')}
          onPress={() => void channels.showQrCode()}
          testID={TestId.InviteMenu_QRCode}
        />
      </View>
      {!isWeb && (
        <ZorviTypography
          align="center"
          onPress={channels.email}
          role="button"
          style={styles.email}
          testID={TestId.InviteMenu_Email}
          variant="body2-regular"
        >
          <TranslatedMarkup components={emailLink} i18nKey="invites:importByEmail" />
        </ZorviTypography>
      )}
    </>
  )
}

const styles = StyleSheet.create({
  buttons: {flexDirection: 'row', gap: StyleConstants.SPACING / 2},
  content: {
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
    ...(isWeb && {minWidth: 300}),
  },
  // The last element of the sheet needs no margin above the system's navigation bar.
  email: {...lineTouchTarget, marginBottom: 0},
})
