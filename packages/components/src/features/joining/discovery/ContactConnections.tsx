import {StyleSheet, View} from 'react-native'
import type {DiscoveryFeedContact} from '@/model/groups/discovery/useDiscoveryFeedQuery'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {PureAvatar} from '@/ui/people/PureAvatar'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

const frame = 34
const step = 22.5

const sentences = [
  'groupDiscovery:contactsAreMembers.one',
  'groupDiscovery:contactsAreMembers.two',
  'groupDiscovery:contactsAreMembers.three',
] as const

/** The user's contacts who are members of a group. */
export function ContactConnections({contacts = []}: {contacts?: readonly DiscoveryFeedContact[]}) {
  const {t} = useTranslation()
  const count = contacts.length
  if (count === 0) return null
  const others = count > 3 ? count - 2 : 0
  const featured = contacts.slice(0, others ? 2 : 3)
  const [first = '', second = '', third = ''] = contacts.map(({fullName}) => fullName)

  return (
    <View style={styles.row}>
      <View style={{height: frame, width: 7.5 + step * Math.min(count, 3)}}>
        {featured.map(({profilePhotoUri, userId}, index) => (
          <View key={userId} style={[styles.frame, {left: step * index}]}>
            <PureAvatar photoUrl={profilePhotoUri} size={frame - 4} />
          </View>
        ))}
        {others > 0 && (
          <View style={[styles.frame, {left: step * 2}]}>
            <View style={styles.badge}>
              <ZorviTypography allowFontScaling={false} color={NewPalette.grey[950]}>
                {others > 99 ? '>99' : `+${others}`}
              </ZorviTypography>
            </View>
          </View>
        )}
      </View>
      <ZorviTypography color={NewPalette.grey[950]} style={styles.sentence} variant="body2-regular">
        {t(sentences[count - 1] ?? 'groupDiscovery:contactsAreMembers.many', {
          first,
          others,
          second,
          third,
        })}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  badge: {
    alignItems: 'center',
    backgroundColor: NewPalette.grey[100],
    borderRadius: frame / 2,
    height: frame - 4,
    justifyContent: 'center',
    width: frame - 4,
  },
  frame: {
    alignItems: 'center',
    backgroundColor: NewPalette.bg,
    borderRadius: frame / 2,
    height: frame,
    justifyContent: 'center',
    position: 'absolute',
    width: frame,
  },
  row: {
    ...ViewStyles.Row,
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    gap: StyleConstants.SPACING,
    marginTop: StyleConstants.SPACING * 0.75,
    paddingTop: StyleConstants.SPACING * 0.75,
  },
  sentence: {flex: 1},
})
