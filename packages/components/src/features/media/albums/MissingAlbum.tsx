import {use} from 'react'
import {StyleSheet, View} from 'react-native'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useIsAlbumGone} from '@/model/media/useIsAlbumGone'
import {Spinner} from '@/ui/buttons/Spinner'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {NewPalette} from '@/ui/look/palette'
import {AlbumHeader} from './AlbumHeader'

/** Shown for an album that isn't on the device: it is loading or was deleted. */
export function MissingAlbum({albumId}: {albumId: string}) {
  const {communityId} = use(CommunityContext)
  const isDeleted = useIsAlbumGone(communityId, albumId, true)
  return (
    <View style={styles.screen}>
      <AlbumHeader name="" note="" right={<View style={styles.noMenu} />} />
      <View style={styles.waiting}>
        {isDeleted ? (
          <DeletedNote color={NewPalette.white} />
        ) : (
          <Spinner color={NewPalette.white} size="large" />
        )}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  // Keeps the title centered.
  noMenu: {width: 40},
  screen: {backgroundColor: NewPalette.black, flex: 1},
  waiting: {alignItems: 'center', flex: 1, justifyContent: 'center', padding: 32},
})
