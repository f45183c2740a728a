import {DefaultPictures} from '@/config/settings'

export const EventConstants = {
  /** Stands in for the picture of an event that has none. */
  sampleImage: DefaultPictures.event,
}
