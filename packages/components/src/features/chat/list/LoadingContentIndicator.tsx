import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {SendState} from '@/model/store/sendState'
import {
  CommunityContentSendStateSelector,
  ContentSendStateSelector,
  type UiRootState,
} from '@/model/store/uiSelectors'
import {Spinner} from '@/ui/buttons/Spinner'

type IndicatorProps = {
  /** Of content that belongs to a group. */
  communityId?: string
  containerStyle?: StyleProp<ViewStyle>
  contentId: string
}

/** Turns until something has arrived for the first time. */
export function LoadingContentIndicator({
  communityId,
  containerStyle = styles.frame,
  contentId,
}: IndicatorProps) {
  const isLoaded = useSelector((state: UiRootState) => {
    const sendState = communityId
      ? CommunityContentSendStateSelector(state, communityId, contentId)
      : ContentSendStateSelector(state, contentId)
    return sendState === SendState.SUCCESS
  })
  return <View style={containerStyle}>{!isLoaded && <Spinner size="small" />}</View>
}

const styles = StyleSheet.create({frame: {width: '100%'}})
