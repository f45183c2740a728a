import {Pressable, StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import type {EventRecord} from '@/model/events/eventRecords'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {useTranslation} from '@/translations/useTranslation'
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

/** An invitation to hold up to somebody's camera. A tap anywhere puts it away. */
export function GroupQrCodeModal({
  communityId = '',
  event = null,
  link,
  onDismiss,
  visible,
}: GroupQrCodeModalProps) {
  const {t} = useTranslation()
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
      <Pressable accessible={false} onPress={onDismiss} style={styles.screen}>
        <GroupQrCode link={link} />
        <ZorviTypography align="center" color={NewPalette.white} style={styles.text}>
          {t('invites:scanToJoinGroup', {name})}
        </ZorviTypography>
      </Pressable>
    </BlackoutModal>
  )
}

const styles = StyleSheet.create({
  screen: {...ViewStyles.Centered, gap: 50},
  text: {...TextStyles.h6, color: NewPalette.white, maxWidth: 350},
})
