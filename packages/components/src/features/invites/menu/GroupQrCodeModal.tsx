import {Pressable, StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import type {EventRecord} from '@/model/events/eventRecords'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {NewPalette} from '@/ui/look/palette'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {BlackoutModal} from '@/ui/overlays/BlackoutModal'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GroupQrCode} from './GroupQrCode'

type GroupQrCodeModalProps = {
  communityId?: string
  event?: EventRecord | null
  link: string
  onDismiss: () => void
  visible: boolean
}

/** Shows the invite link as a QR code. A press anywhere closes it. */
export function GroupQrCodeModal({
  communityId = '',
  event = null,
  link,
  onDismiss,
  visible,
}: GroupQrCodeModalProps) {
  const {t} = useTranslation()
  // In landscape, a phone has space for the text beside the code, but not below.
  const isLandscapePhone = useContentDimensions().height < 480
  const name = useSelector((state: CommunitiesRootState) => {
    const groupId = communityId || event?.communityId || selectActiveCommunityId(state)
    return event?.name || selectAllCommunityProfiles(state)[groupId]?.communityName || ''
  })
  return (
    <BlackoutModal
      accessibilityLabel={t('invites:scanToJoin')}
      onDismiss={onDismiss}
      visible={visible}
    >
      <Pressable
        accessible={false}
        onPress={onDismiss}
        style={[styles.screen, isLandscapePhone && styles.besideCode]}
      >
        <GroupQrCode link={link} />
        <ZorviTypography align="center" color={NewPalette.white} style={styles.text}>
          {t('invites:scanToJoinGroup', {name})}
        </ZorviTypography>
      </Pressable>
    </BlackoutModal>
  )
}

const styles = StyleSheet.create({
  besideCode: {flexDirection: 'row'},
  screen: {...ViewStyles.Centered, gap: 50},
  text: {...TextStyles.h6, color: NewPalette.white, maxWidth: 350},
})
