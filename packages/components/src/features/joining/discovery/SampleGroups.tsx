import {LinearGradient} from 'expo-linear-gradient'
import {StyleSheet, View} from 'react-native'
import {sampleGroups} from '@/features/groups/sampleGroups'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Example groups for users who see no real ones yet. */
export function SampleGroups() {
  const {t} = useTranslation()
  return (
    <View aria-hidden style={styles.row}>
      {sampleGroups.map(({name, picture}) => (
        <View key={name} style={styles.sample}>
          <ZorviImage source={picture} style={styles.picture} />
          <LinearGradient colors={['transparent', '#0009']} style={styles.shade} />
          <ZorviTypography allowFontScaling={false} color={NewPalette.white} style={styles.name}>
            {t(name)}
          </ZorviTypography>
        </View>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  name: {
    bottom: 8,
    fontSize: 8,
    fontWeight: '600',
    left: 8,
    lineHeight: 10,
    maxWidth: 78,
    position: 'absolute',
  },
  picture: {borderRadius: StyleConstants.ROUNDNESS, height: 158, width: '100%'},
  row: {flexDirection: 'row', gap: 8, paddingBottom: StyleConstants.SPACING},
  sample: {flex: 1},
  shade: {
    borderRadius: StyleConstants.ROUNDNESS,
    bottom: 0,
    height: 50,
    left: 0,
    position: 'absolute',
    right: 0,
  },
})
