import {useFocusEffect} from '@react-navigation/native'
import type {NativeStackScreenProps} from '@react-navigation/native-stack'
import {type ReactNode, useCallback, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {controls} from './controls'
import type {GalleryParams} from './galleryParams'
import {readLastPiece} from './lastPiece'
import {loadStories} from './stories'

type Piece = GalleryParams['GalleryPiece']

/** Lists the controls, then the stories by title. */
export function GalleryList({navigation}: NativeStackScreenProps<GalleryParams, 'GalleryList'>) {
  const {bottom} = useSafeAreaInsets()
  const [titles] = useState(loadStories)
  const [lastPiece, setLastPiece] = useState<Piece>()
  useFocusEffect(useCallback(() => void readLastPiece().then(setLastPiece), []))

  const open = (piece: Piece) => navigation.navigate('GalleryPiece', piece)
  return (
    <View style={styles.screen}>
      <MobileHeader title="Gallery" />
      <ScrollView contentContainerStyle={[styles.list, {paddingBottom: bottom + 32}]}>
        {lastPiece && (
          <Section title="Last opened">
            <Opener
              label={[lastPiece.group, lastPiece.story].filter(Boolean).join(': ')}
              onPress={() => open(lastPiece)}
            />
          </Section>
        )}
        <Section title="Controls">
          {Object.keys(controls).map(group => (
            <Opener key={group} label={group} onPress={() => open({group})} />
          ))}
        </Section>
        {[...titles].map(([title, stories]) => (
          <Section key={title} title={title}>
            {Object.keys(stories).map(story => (
              <Opener key={story} label={story} onPress={() => open({group: title, story})} />
            ))}
          </Section>
        ))}
      </ScrollView>
    </View>
  )
}

function Section({children, title}: {children: ReactNode; title: string}) {
  return (
    <View style={styles.section}>
      <ZorviTypography role="heading" variant="body1-semibold">
        {title}
      </ZorviTypography>
      <View style={styles.openers}>{children}</View>
    </View>
  )
}

function Opener({label, onPress}: {label: string; onPress: () => void}) {
  return <NewZorviButton label={label} mode="outlined" onPress={onPress} size="minuscule" />
}

const styles = StyleSheet.create({
  list: {gap: StyleConstants.SPACING * 1.5, padding: StyleConstants.SPACING},
  openers: {flexDirection: 'row', flexWrap: 'wrap', gap: StyleConstants.SPACING / 2},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
  section: {gap: StyleConstants.SPACING / 2},
})
