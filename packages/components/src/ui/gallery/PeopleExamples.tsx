import {StyleSheet, View} from 'react-native'
import {GreenBadge} from '@/ui/badges/GreenBadge'
import {PureNewBadge} from '@/ui/badges/PureNewBadge'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {PureAvatar} from '@/ui/people/PureAvatar'
import {
  SkeletonButton,
  SkeletonCircle,
  SkeletonImage,
  SkeletonMessage,
  SkeletonSquircle,
  SkeletonText,
} from '@/ui/skeletons/skeletons'
import {Example} from './Example'

const drawing =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><rect width="9" height="9" fill="#31C783"/><circle cx="4.5" cy="4" r="2" fill="#7237FF"/></svg>'
const photo = `data:image/svg+xml,${encodeURIComponent(drawing)}`

const badgeSizes = ['tiny', 'small', 'smedium', 'medium'] as const
const newBadgeSizes = ['miniscule', 'tiny', 'small', 'medium'] as const

export function PeopleExamples() {
  return (
    <>
      <Example title="avatars: nobody's, with a photo, with something new, blurred">
        <View style={styles.row}>
          <PureAvatar />
          <PureAvatar size={48} />
          <PureAvatar photoUrl={photo} />
          <PureAvatar photoUrl={photo} size={48} />
          <PureAvatar photoUrl={photo} showNotificationIndicator size={48} />
          <PureAvatar blur photoUrl={photo} size={48} />
        </View>
      </Example>
      {badgeSizes.map(size => (
        <Example key={size} title={`count badge, ${size}`}>
          <View style={styles.row}>
            <GreenBadge size={size} />
            <GreenBadge size={size} value={7} />
            <GreenBadge size={size} value="99+" />
            <GreenBadge backgroundColor={NewPalette.primary.base} size={size} value="New" />
            <GreenBadge borderRadius={4} size={size} value="Pending" />
          </View>
        </Example>
      ))}
      <Example title="new badge">
        <View style={styles.row}>
          {newBadgeSizes.map(size => (
            <PureNewBadge key={size} size={size} />
          ))}
          <PureNewBadge Icon={null} value="!" />
        </View>
      </Example>
      <Example title="skeletons">
        <View style={styles.row}>
          <SkeletonCircle size={48} />
          <SkeletonSquircle size={48} />
          <SkeletonButton />
        </View>
        <SkeletonImage height={80} width={120} />
        <SkeletonText width="60%" />
        <SkeletonMessage />
        <SkeletonMessage direction="rtl" />
      </Example>
    </>
  )
}

const styles = StyleSheet.create({
  row: {
    alignItems: 'center',
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: StyleConstants.SPACING,
  },
})
