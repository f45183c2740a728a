import {useRoute} from '@react-navigation/native'
import {useState} from 'react'
import {FlatList, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {NewZorviButton} from '../../ui/buttons/NewZorviButton'
import {ZorviFilterInput} from '../../ui/inputs/ZorviFilterInput'
import {BackButton} from '../../ui/layout/BackButton'
import {MobileHeader} from '../../ui/layout/MobileHeader'
import {SharedStyles} from '../../ui/layout/SharedStyles'
import {StyleConstants} from '../../ui/look/styleConstants'
import {ZorviAlert} from '../../ui/overlays/ZorviAlert'
import {ZorviTypography} from '../../ui/text/ZorviTypography'
import {useTranslation} from '../../ui/translations/useTranslation'
import {useLoggingService} from '../analytics/LoggingContext'
import {FirebaseCreateDirectChat, FirebaseUpdateGroupChat} from '../chat/membership'
import {AllThreadMembersSelector} from '../chat/threadsSelectors'
import {THREAD_TYPE_DIRECT, THREAD_TYPE_GROUP} from '../chat/threadTypes'
import {UserProfileChip} from '../members/picker/UserProfileChip'
import {MemberListItemCompact} from '../members/rows/MemberListItemCompact'
import type {RouteOf} from '../navigation/screenTable'
import {useZorviNavigation} from '../navigation/useZorviNavigation'
import {useAppDispatch} from '../store/useAppDispatch'
import {useMyContactsByNameQuery} from './useMyContactsByNameQuery'

type Person = {fullName: string; userId: string}

/** Starts a chat; two people have one, however often it is asked for. */
export function NewChatScreen() {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const start = async (userIds: string[]) => {
    const threadId = await dispatch(FirebaseCreateDirectChat(userIds, logger))
    const threadType = userIds.length === 1 ? THREAD_TYPE_DIRECT : THREAD_TYPE_GROUP
    dispatch(navigation.goToDirectChats_Chat(threadId, threadType, {replace: true}))
  }
  return <PeoplePicker label={t('shared:chat')} onConfirm={start} title={t('chats:newChat')} />
}

export function AddUsersToChatScreen() {
  const {threadId} = useRoute<RouteOf<'AddUsersToChatScreen'>>().params
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const members = useSelector(AllThreadMembersSelector)[threadId]
  const add = async (addedUserIds: string[]) => {
    const threadType = THREAD_TYPE_GROUP
    await FirebaseUpdateGroupChat({addedUserIds, logger, threadId, threadType})
    navigation.goBack()
  }
  return (
    <PeoplePicker
      label={t('shared:save')}
      onConfirm={add}
      takenIds={Object.keys(members ?? {})}
      title={t('topics:addToChat')}
    />
  )
}

type PeoplePickerProps = {
  label: string
  onConfirm: (userIds: string[]) => Promise<void>
  /** Are there already. */
  takenIds?: readonly string[]
  title: string
}

function PeoplePicker({label, onConfirm, takenIds = [], title}: PeoplePickerProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [chosen, setChosen] = useState<readonly Person[]>([])
  const [isBusy, setIsBusy] = useState(false)
  const [text, setText] = useState('')
  const {data, isFetching} = useMyContactsByNameQuery({context: 'chat', query: text})
  const chosenIds = chosen.map(({userId}) => userId)
  const found = text
    ? (data?.users ?? []).flatMap(({fullName = '', userId}) =>
        userId && !chosenIds.includes(userId) ? {fullName, userId} : [],
      )
    : []
  const isEmpty = text !== '' && !isFetching && !!data?.query && data.users?.length === 0

  const confirm = async () => {
    setIsBusy(true)
    try {
      await onConfirm(chosenIds)
    } catch (error) {
      logger.logError(error, 'choosing people for a chat')
      setAlert([t('shared:genericErrorShort'), t('shared:contactToSupport')])
    }
    setIsBusy(false)
  }
  return (
    <View style={SharedStyles.screenContainer}>
      <MobileHeader
        left={<BackButton />}
        right={
          chosen.length > 0 && (
            <NewZorviButton
              busy={isBusy}
              label={label}
              onPress={() => void confirm()}
              size="small"
              testID="NewChat_Confirm"
            />
          )
        }
        title={title}
      />
      <FlatList
        ListEmptyComponent={
          isEmpty ? (
            <ZorviTypography align="center">
              {t('chats:newPersonSearchError', {query: data?.query ?? ''})}
            </ZorviTypography>
          ) : undefined
        }
        ListHeaderComponent={
          <View style={styles.head}>
            <ZorviFilterInput
              autoFocus
              label={t('chats:newPersonSearch')}
              loading={isFetching}
              onChangeText={setText}
              testID="NewChat_Search"
              value={text}
            />
            {text === '' && (
              <View style={styles.chips}>
                {chosen.map(({fullName, userId}) => (
                  <UserProfileChip
                    fullName={fullName}
                    key={userId}
                    onClose={() => setChosen(chosen.filter(person => person.userId !== userId))}
                    userId={userId}
                  />
                ))}
              </View>
            )}
          </View>
        }
        contentContainerStyle={styles.list}
        data={found}
        keyExtractor={({userId}) => userId}
        keyboardShouldPersistTaps="handled"
        renderItem={({item}) => {
          const isTaken = takenIds.includes(item.userId)
          return (
            <MemberListItemCompact
              fetchUserProfile
              fullName={item.fullName}
              onPress={
                isTaken
                  ? undefined
                  : () => {
                      setText('')
                      setChosen([...chosen, item])
                    }
              }
              style={isTaken && styles.taken}
              testID={`NewChat_Person-${item.userId}`}
              userId={item.userId}
            />
          )
        }}
      />
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
    </View>
  )
}

const styles = StyleSheet.create({
  chips: {flexDirection: 'row', flexWrap: 'wrap'},
  head: {gap: StyleConstants.SPACING},
  list: {gap: 12, padding: StyleConstants.SPACING},
  taken: {opacity: 0.5},
})
