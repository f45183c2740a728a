import Link from 'lucide-react-native/icons/link'
import {StyleSheet} from 'react-native'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {findInstagramHandle, withProtocol} from './profileRules'

export function ProfileLink({profileLink}: {profileLink: string}) {
  const openLink = useOpenRecordLink()
  const handle = findInstagramHandle(profileLink)
  return (
    <FadingPressable
      onPress={() => openLink(withProtocol(profileLink.trim()))}
      role="link"
      style={styles.link}
      testID={TestId.MyProfile_profileLink}
    >
      {handle ? (
        <MaterialIcon color={NewPalette.fg} name="instagram" size={16} />
      ) : (
        <Link color={NewPalette.fg} size={16} />
      )}
      <ZorviTypography numberOfLines={1} style={styles.address}>
        {handle || profileLink}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  address: {flexShrink: 1, textDecorationLine: 'underline'},
  link: {...ViewStyles.Row, gap: 8},
})
