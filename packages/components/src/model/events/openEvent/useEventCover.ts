import {DefaultPictures} from '@/config/settings'
import type {EventRecord} from '../eventRecords'
import {useEventViewer} from './useEventViewer'

/** The picture at the top of an event's page, or null. Non-members always see one. */
export const useEventCover = ({image}: EventRecord) => {
  const {isMember} = useEventViewer()
  return image || (isMember ? null : DefaultPictures.group)
}
