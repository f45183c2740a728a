import {useIsFocused} from '@react-navigation/native'
import {InfiniteEventCardList} from './groupEvents/InfiniteEventCardList'

/** The first screen of a group's events tab. */
export function EventSummaryScreen() {
  return <InfiniteEventCardList focused={useIsFocused()} />
}
