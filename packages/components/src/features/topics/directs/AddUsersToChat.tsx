import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {UserProfileChip} from '@/features/members/picker/UserProfileChip'
import {MemberListItemCompact} from '@/features/members/rows/MemberListItemCompact'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {refusalKey} from '@/model/data/calls/refusals'
import {useMyContactsByNameQuery} from '@/model/invites/contacts/useMyContactsByNameQuery'
import {useTranslation} from '@/translations/useTranslation'
import {ConfirmButton} from '@/ui/buttons/ConfirmButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useSendingForm} from '@/ui/forms/useSendingForm'
import {ZorviFilterInput} from '@/ui/inputs/ZorviFilterInput'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {AnimatedRows} from '@/ui/lists/AnimatedRows'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type Person = {fullName: string; userId: string}

type AddUsersToChatProps = {
  confirmLabel?: string
  /** Resolves to a function that navigates on. If it rejects, the error is shown and the selection stays. */
  onConfirm: (userIds: string[]) => Promise<() => void>
  /** Users who are in the chat already. They are shown, but can't be selected. */
  memberIds?: readonly string[]
  title: string
}

/** Searches the user's contacts by name and collects the selected ones. */
export function AddUsersToChat({
  confirmLabel,
  onConfirm,
  memberIds = [],
  title,
}: AddUsersToChatProps) {
  const {t} = useTranslation()
  const ownId = useSelector(selectActiveUserId)
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [chosen, setChosen] = useState<readonly Person[]>([])
  const form = useSendingForm()
  const [text, setText] = useState('')
  const search = useMyContactsByNameQuery({context: 'chat', query: text})
  // While offline, the query is paused and still contains the results of an earlier search.
  const isSearching = search.isFetching || search.isPaused
  const {data, isError, refetch} = search
  const chosenIds = chosen.map(({userId}) => userId)
  const results = (text ? (data?.users ?? []) : []).flatMap(({fullName = '', userId}) =>
    userId && userId !== ownId && !chosenIds.includes(userId) ? {fullName, userId} : [],
  )
  const hasNoResults = text !== '' && !isSearching && !!data?.query && data.users?.length === 0

  const confirm = async () => {
    try {
      await form.send(() => onConfirm(chosenIds))
    } catch (error) {
      setAlert([t('shared:genericErrorShort'), t(refusalKey(error) ?? 'shared:contactToSupport')])
    }
  }
  const choose = (person: Person) => {
    setText('')
    setChosen([...chosen, person])
  }
  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard {...form.guard} />
      <MobileHeader
        left={<BackButton />}
        right={
          <ConfirmButton
            label={confirmLabel}
            onPress={() => void confirm()}
            showActivityIndicator={form.isSending}
            testID="NewChat_Confirm"
            visible={chosen.length > 0}
          />
        }
        title={title}
      />
      <KeyboardAwareList
        ListHeaderComponent={
          <View style={styles.head}>
            <ZorviFilterInput
              autoFocus
              label={t('chats:newPersonSearch')}
              loading={isSearching}
              onChangeText={setText}
              testID="NewChat_Search"
              value={text}
            />
            {text === '' && (
              <View style={styles.chips}>
                <AnimatedRows keyOf={({userId}) => userId} rows={chosen}>
                  {({fullName, userId}) => (
                    <UserProfileChip
                      fullName={fullName}
                      onClose={() => setChosen(chosen.filter(person => person.userId !== userId))}
                      userId={userId}
                    />
                  )}
                </AnimatedRows>
              </View>
            )}
            {text !== '' && isError && <RetryNote isBusy={isSearching} onRetry={refetch} />}
            {hasNoResults && (
              <ZorviTypography align="center">
                {t('chats:newPersonSearchError', {query: data.query ?? ''})}
              </ZorviTypography>
            )}
          </View>
        }
        contentContainerStyle={styles.list}
        data={results}
        keyExtractor={({userId}) => userId}
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="handled"
        renderItem={({item}) => {
          const isMember = memberIds.includes(item.userId)
          return (
            <MemberListItemCompact
              fetchUserProfile
              fullName={item.fullName}
              onPress={isMember ? undefined : () => choose(item)}
              style={isMember && styles.taken}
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
  list: {
    alignSelf: 'center',
    gap: 4,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  taken: {opacity: 0.5},
})
