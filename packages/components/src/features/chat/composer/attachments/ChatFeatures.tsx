import Camera from 'lucide-react-native/icons/camera'
import ChartColumn from 'lucide-react-native/icons/chart-column'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import ImagePlus from 'lucide-react-native/icons/image-plus'
import Plus from 'lucide-react-native/icons/plus'
import Video from 'lucide-react-native/icons/video'
import {useContext, useEffect, useState} from 'react'
import {Animated, Keyboard, Platform, StyleSheet, View} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {THREAD_TYPE_ANNOUNCEMENT} from '@/model/chat/threadTypes'
import type {UploadMetadata, UploadResult} from '@/model/media/upload/uploadRecords'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {TestId} from '@/ui/testIds/TestId'
import {PollForm} from '../../polls/PollForm'
import {GifIcon} from './GifIcon'
import {type ChatFeature, listFeatures} from './listFeatures'
import {useCameraPost} from './useCameraPost'
import {useGalleryUpload} from './useGalleryUpload'

type FeaturesProps = {
  giphyVisible: boolean
  onUploadStart: (metadata: UploadMetadata, upload: Promise<UploadResult>) => void
  showGifs: (isShown: boolean) => void
  textInputFocused: boolean
}

type Entry = {
  Icon: ButtonIcon
  isBusy?: boolean
  label: string
  onPress: () => void
  testID: string
}

/** The buttons for attachments, GIFs and polls. On narrow screens they collapse while the user is typing. */
export function ChatFeatures({
  giphyVisible,
  onUploadStart,
  showGifs,
  textInputFocused,
}: FeaturesProps) {
  const {GIPHY_API_KEY} = useZorviConfig()
  const {matchXs} = useContentDimensions()
  const {t} = useTranslation()
  const {isAdmin, threadType} = useContext(ChatScreenContext)
  const camera = useCameraPost()
  const gallery = useGalleryUpload(onUploadStart)
  const [isMenuOpen, openMenu, closeMenu] = useZorviDialogState()
  const isMenuNeeded = useHasOpened(isMenuOpen)
  const [isCameraMenuOpen, openCameraMenu, closeCameraMenu] = useZorviDialogState()
  const isCameraMenuNeeded = useHasOpened(isCameraMenuOpen)
  const [isPollOpen, openPoll, closePoll] = useZorviDialogState()
  const isPollNeeded = useHasOpened(isPollOpen)
  const features = listFeatures({hasGifs: GIPHY_API_KEY !== '', isAdmin, threadType})
  if (features.length === 0) return null

  // Android has separate camera apps for photos and videos.
  const takePicture = Platform.OS === 'android' ? openCameraMenu : () => void camera.takePicture()
  const openGifs = () => showGifs(true)
  const entries: Record<ChatFeature, Entry> = {
    camera: {
      Icon: Camera,
      isBusy: camera.isBusy,
      label: t('shared:camera'),
      onPress: takePicture,
      testID: TestId.ChatFeatures_Camera,
    },
    gallery: {
      Icon: ImagePlus,
      isBusy: gallery.isBusy,
      label: t('chats:gallery'),
      onPress: () => void gallery.pickFromGallery(),
      testID: TestId.ChatFeatures_Gallery,
    },
    gif: {Icon: GifIcon, label: 'GIF', onPress: openGifs, testID: TestId.ChatFeatures_Giphy},
    more: {
      Icon: Plus,
      label: t('shared:more'),
      onPress: openMenu,
      testID: TestId.ChatFeatures_AdditionalFeaturesMenu,
    },
    polls: {
      Icon: ChartColumn,
      label: t('polls:createPoll'),
      onPress: openPoll,
      testID: TestId.ChatFeatures_Polls,
    },
  }
  const buttons = features.map(feature => <FeatureButton key={feature} {...entries[feature]} />)
  const menuItems = [
    {Icon: Camera, label: t('shared:camera'), onPress: takePicture},
    {Icon: GifIcon, label: 'GIF', onPress: openGifs},
  ]
  const cameraItems = [
    {Icon: Camera, label: t('chats:photo'), onPress: () => void camera.takePicture(['images'])},
    {
      Icon: Video,
      label: t('socialMedia:video'),
      onPress: () => void camera.takePicture(['videos']),
    },
  ]

  return (
    <>
      {threadType === THREAD_TYPE_ANNOUNCEMENT ? (
        <View style={styles.bar}>{buttons}</View>
      ) : (
        <CollapsingBar
          chevronSize={giphyVisible ? 20 : 24}
          count={features.length}
          isCollapsed={giphyVisible || (matchXs && textInputFocused)}
          onExpand={() => {
            showGifs(false)
            Keyboard.dismiss()
          }}
        >
          {buttons}
        </CollapsingBar>
      )}
      {isMenuNeeded && (
        <ZorviListMenu items={menuItems} mode="button" onDismiss={closeMenu} visible={isMenuOpen} />
      )}
      {isCameraMenuNeeded && (
        <ZorviListMenu
          accessibilityLabel={t('shared:camera')}
          items={cameraItems}
          mode="button"
          onDismiss={closeCameraMenu}
          visible={isCameraMenuOpen}
        />
      )}
      {isPollNeeded && <PollForm onDismiss={closePoll} visible={isPollOpen} />}
    </>
  )
}

function FeatureButton({Icon, isBusy = false, label, onPress, testID}: Entry) {
  return (
    <FadingPressable
      accessibilityLabel={label}
      aria-busy={isBusy}
      hitSlop={buttonHitSlop}
      onPress={isBusy ? undefined : onPress}
      role="button"
      style={styles.button}
      testID={testID}
    >
      {isBusy ? (
        <Spinner color={NewPalette.grey[500]} size="small" />
      ) : (
        <Icon color={NewPalette.grey[950]} size={24} />
      )}
    </FadingPressable>
  )
}

type BarProps = {
  chevronSize: number
  children: React.ReactNode
  count: number
  isCollapsed: boolean
  onExpand: () => void
}

/** Small at the sides, because the buttons are close together. */
const buttonHitSlop = {bottom: 7, left: 5, right: 5, top: 7}
const buttonSlotWidth = 34
const collapsedWidth = 30

function CollapsingBar({chevronSize, children, count, isCollapsed, onExpand}: BarProps) {
  const width = isCollapsed ? collapsedWidth : count * buttonSlotWidth + 9
  const {t} = useTranslation()
  const [animatedWidth] = useState(() => new Animated.Value(width))
  useEffect(() => {
    const animation = Motion.timing(animatedWidth, {
      duration: 200,
      toValue: width,
      useNativeDriver: false,
    })
    animation.start()
    return () => animation.stop()
  }, [animatedWidth, width])

  return (
    <Animated.View style={[styles.bar, {width: animatedWidth}]}>
      {isCollapsed ? (
        <FadingPressable
          accessibilityLabel={t('shared:more')}
          hitSlop={buttonHitSlop}
          onPress={onExpand}
          role="button"
          style={styles.button}
        >
          <ChevronRight color={NewPalette.grey[950]} size={chevronSize} />
        </FadingPressable>
      ) : (
        <>
          {children}
          <View style={styles.divider} />
        </>
      )}
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  bar: {...ViewStyles.Row, gap: 4, height: 40, justifyContent: 'flex-start', overflow: 'hidden'},
  button: {alignItems: 'center', height: 30, justifyContent: 'center', width: 30},
  divider: {backgroundColor: NewPalette.grey[200], height: 24, marginStart: 2, width: 1},
})
