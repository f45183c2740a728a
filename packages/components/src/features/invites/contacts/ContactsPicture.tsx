import contacts from '@/assets/contacts.png'
import {DefaultPictures} from '@/config/settings'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {ZorviImage} from '@/ui/media/ZorviImage'

/** The illustration above each request for access to the phone's contacts. */
export function ContactsPicture() {
  const {matchXs} = useContentDimensions()
  const [width, height] = matchXs ? [340, 120] : [375, 145]
  return (
    <ZorviImage
      resizeHeight={height * 2}
      resizeMode="contain"
      resizeWidth={width * 2}
      source={contacts}
      style={{height, maxWidth: '100%', width}}
      uri={DefaultPictures.contacts}
    />
  )
}
