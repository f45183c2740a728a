import X from 'lucide-react-native/icons/x'
import {ScrollView, StyleSheet, View} from 'react-native'
import type {PendingMedia} from '@/model/chat/usePendingMedia'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviImage} from '@/ui/media/ZorviImage'

const size = 56

/** The attachments of the next message. */
export function PendingMediaStrip({
  media,
  onRemove,
}: {
  media: readonly PendingMedia[]
  onRemove: (item: PendingMedia) => void
}) {
  return (
    <ScrollView
      contentContainerStyle={styles.strip}
      horizontal
      keyboardShouldPersistTaps="handled"
      style={styles.scroll}
    >
      {media.map(item => (
        <MessageInputThumbnail
          item={item}
          key={item.metadata.photoId}
          onRemove={() => onRemove(item)}
        />
      ))}
    </ScrollView>
  )
}

function MessageInputThumbnail({item, onRemove}: {item: PendingMedia; onRemove: () => void}) {
  const {localUri, thumbnail} = item.metadata
  return (
    <View>
      <ZorviImage style={styles.picture} uri={thumbnail?.url || localUri} />
      <FadingPressable
        accessibilityLabel={t('chats:removeMedia')}
        hitSlop={8}
        onPress={onRemove}
        role="button"
        style={styles.remove}
      >
        <X color={NewPalette.white} size={14} />
      </FadingPressable>
    </View>
  )
}

const styles = StyleSheet.create({
  picture: {borderRadius: StyleConstants.ROUNDNESS, height: size, width: size},
  remove: {
    alignItems: 'center',
    backgroundColor: '#000',
    borderRadius: 10,
    height: 20,
    justifyContent: 'center',
    position: 'absolute',
    right: -6,
    top: -6,
    width: 20,
  },
  scroll: {
    borderColor: NewPalette.grey[200],
    borderTopLeftRadius: StyleConstants.ROUNDNESS,
    borderTopRightRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    borderBottomWidth: 0,
    flexGrow: 0,
  },
  strip: {gap: 12, padding: StyleConstants.SPACING / 2, paddingTop: 10},
})
