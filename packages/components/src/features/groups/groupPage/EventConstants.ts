import {DefaultPictures} from '@/config/settings'

export const EventConstants = {
  /** Shown for events without a picture. */
  sampleImage: DefaultPictures.event,
}
