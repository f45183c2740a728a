import {useContext, useRef} from 'react'
import {StyleSheet} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useApiCreateMutation} from '@/model/data/calls/apiQueries'
import {t} from '@/translations/translate'
import {GandroContext} from '@/ui/flow/GandroContext'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {CreateTopicFlowContext, CreateTopicFlowSteps} from './CreateTopicFlowContext'
import {CreateTopicFlowNavContainer} from './CreateTopicFlowNavContainer'

type TitleRequest = {content: string; type: 'topicTitle'}

export function MessageStep() {
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const [{message}, setDraft] = useContext(CreateTopicFlowContext)
  const latestRequest = useRef(0)
  const {mutateAsync} = useApiCreateMutation<{title?: string}, TitleRequest>({
    networkMode: 'always',
  })

  /** Generates a title while the user continues. If the message changes, only the latest request counts. */
  const generateTitle = async () => {
    latestRequest.current += 1
    const request = latestRequest.current
    const defaultTitle = message ? {} : {chatName: t('topics:titleStandIn')}
    setDraft(draft => ({...draft, ...defaultTitle, titlePending: true}))
    let title = ''
    try {
      title = (await mutateAsync({content: message, type: 'topicTitle'}))?.title ?? ''
    } catch (error) {
      logger.logError(error, 'CreateTopicFlow: Failed to generate image and title')
    }
    if (request !== latestRequest.current) return
    setDraft(draft => ({
      ...draft,
      // Keeps the title if the user has started to type one.
      chatName: draft.titlePending && title ? title : draft.chatName,
      titlePending: false,
    }))
  }
  return (
    <CreateTopicFlowNavContainer
      onNext={() => {
        void generateTitle()
        void onNext()
      }}
      screen={CreateTopicFlowSteps.MESSAGE}
      testIdNext="CreateTopic_Next-message"
    >
      <NewZorviTextInput
        label={t('topics:writeMessage')}
        maxHeight={240}
        multiline
        onChangeText={text => setDraft(draft => ({...draft, message: text}))}
        style={styles.message}
        testID="CreateTopic_Message"
        value={message}
      />
    </CreateTopicFlowNavContainer>
  )
}

const styles = StyleSheet.create({message: {minHeight: 96}})
