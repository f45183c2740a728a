import {DefaultPictures} from '@/config/settings'
import type {EventRecord} from '../eventRecords'
import {useEventViewer} from './useEventViewer'

/** The picture on top of an event's page, null for none. Guests are greeted with one in any case. */
export const useEventCover = ({image}: EventRecord) => {
  const {isMember} = useEventViewer()
  return image || (isMember ? null : DefaultPictures.group)
}
