import type {NativeStackScreenProps} from '@react-navigation/native-stack'
import {type ComponentType, useEffect, useState} from 'react'
import {ScrollView, StyleSheet} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {controls} from './controls'
import type {GalleryParams} from './galleryParams'
import {saveLastPiece} from './lastPiece'
import {PieceFrame} from './PieceFrame'
import {loadStories} from './stories'

/** One group of controls, or one story. */
export function GalleryPiece({route}: NativeStackScreenProps<GalleryParams, 'GalleryPiece'>) {
  const {group, story} = route.params
  useEffect(() => void saveLastPiece({group, story}), [group, story])
  const Controls = controls[group]
  if (!Controls) return <Story group={group} key={`${group} ${story}`} name={story} />
  return (
    <PieceFrame>
      <ScrollView contentContainerStyle={styles.content}>
        <Controls />
      </ScrollView>
    </PieceFrame>
  )
}

/** Without a name, shows the title's first story. */
function Story({group, name}: {group: string; name?: string}) {
  const [Piece] = useState((): ComponentType | undefined => {
    const pieces = loadStories().get(group) ?? {}
    return pieces[name ?? Object.keys(pieces)[0] ?? '']
  })
  return Piece ? (
    <Piece />
  ) : (
    <PieceFrame>
      <ZorviTypography style={styles.content}>There is no such story.</ZorviTypography>
    </PieceFrame>
  )
}

const styles = StyleSheet.create({content: {padding: StyleConstants.SPACING}})
