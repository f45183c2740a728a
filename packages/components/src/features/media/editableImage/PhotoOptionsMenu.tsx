import Camera from 'lucide-react-native/icons/camera'
import ImageIcon from 'lucide-react-native/icons/image'
import Sparkles from 'lucide-react-native/icons/sparkles'
import Trash from 'lucide-react-native/icons/trash'
import Upload from 'lucide-react-native/icons/upload'
import {AnalyticsEvent, type AnalyticsEventName} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewBadge} from '@/ui/badges/NewBadge'
import {NewPalette} from '@/ui/look/palette'
import {type ListMenuItem, ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {TestId} from '@/ui/testIds/TestId'

type PhotoOptionsMenuProps = {
  onAlbum?: () => void
  onCamera: () => void
  onDismiss: () => void
  onGenerateAiImage?: () => void
  onLibrary: () => void
  onRemove?: () => void
  /** Additional items from the form. */
  photoOptions: readonly ListMenuItem[]
  storagePath: string
  visible: boolean
}

/** iOS and Android can't open a picker while the menu's sheet is closing. */
const sheetClosingTime = 500

export function PhotoOptionsMenu({
  onAlbum,
  onCamera,
  onDismiss,
  onGenerateAiImage,
  onLibrary,
  onRemove,
  photoOptions,
  storagePath,
  visible,
}: PhotoOptionsMenuProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()

  const choose = (event: AnalyticsEventName, action?: () => void) => () => {
    logger.logEvent(event, {storagePath})
    if (action) setTimeout(action, sheetClosingTime)
  }

  return (
    <ZorviListMenu
      context="EditableImage"
      items={[
        onGenerateAiImage && {
          Icon: Sparkles,
          badge: (
            <NewBadge
              maxInteractions={1}
              userInteractionId={AnalyticsEvent.EditableImage_GenerateWithAi}
            />
          ),
          label: t('shared:generateWithZorviAi'),
          onPress: choose(AnalyticsEvent.EditableImage_GenerateWithAi, onGenerateAiImage),
        },
        {
          Icon: Camera,
          label: t('shared:useCamera'),
          onPress: choose(AnalyticsEvent.EditableImage_Camera, onCamera),
        },
        {
          Icon: Upload,
          label: t('shared:uploadPhoto'),
          onPress: choose(AnalyticsEvent.EditableImage_Upload, onLibrary),
        },
        ...photoOptions,
        onAlbum && {
          Icon: ImageIcon,
          badge: <NewBadge userInteractionId={AnalyticsEvent.ALBUM_OPEN} />,
          label: t('shared:addFromAlbum'),
          onPress: onAlbum,
          testID: TestId.EditEvent_UploadImageFromAlbum,
        },
        onRemove && {
          Icon: Trash,
          color: NewPalette.error.base,
          label: t('shared:removePhoto'),
          onPress: choose(AnalyticsEvent.EditableImage_Remove, onRemove),
        },
      ]}
      mode="button"
      onDismiss={onDismiss}
      title={t('shared:photoOptions')}
      visible={visible}
    />
  )
}
