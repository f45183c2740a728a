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
  /** Set for a group's content. */
  communityId?: string
  containerStyle?: StyleProp<ViewStyle>
  contentId: string
}

/** A spinner until the content has first loaded. */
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
