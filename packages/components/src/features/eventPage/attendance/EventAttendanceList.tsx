import UserPlus from 'lucide-react-native/icons/user-plus'
import {useContext, useEffect, useMemo, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {InviteMembersMenu} from '@/features/invites/menu/InviteMembersMenu'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {selectEventRsvps} from '@/model/events/eventRsvps'
import {selectHasOthersRsvps} from '@/model/events/eventsSelectors'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useGroupMembers} from '@/model/members/useGroupMembers'
import {useCanReadCheckIns} from '@/model/members/useCanReadCheckIns'
import {useMemberMetricsListener} from '@/model/members/useMemberMetricsListener'
import {useGroupMembershipStatuses} from '@/model/payments/useGroupMembershipStatuses'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import type {RootState} from '@/model/store/RootState'
import {sortBySearchName} from '@/translations/nameOrder'
import {NormalizeForSearch} from '@/translations/textHelpers'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {SearchInput} from '@/ui/inputs/SearchInput'
import {useDebouncedText} from '@/ui/inputs/useDebouncedText'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {buildAttendanceRows, countAttendees, type Snapshot, updateSnapshot} from './attendanceRows'
import {EventAttendanceListItem} from './EventAttendanceListItem'

const noAttendance = {}

const useAttendanceRows = (filter: string) => {
  const [{event, eventAttendance, eventId}] = useContext(ActiveEventContext)
  const userId = useSelector(selectActiveUserId)
  const areOthersKnown = useSelector((state: RootState) =>
    selectHasOthersRsvps(state, eventId, userId),
  )
  const hostUserIds = event?.hostUserIds
  const hostIds = useMemo(
    () => new Set(Object.keys(hostUserIds ?? {}).filter(id => hostUserIds?.[id])),
    [hostUserIds],
  )
  const [snapshot, setSnapshot] = useState<Snapshot | null>(null)
  // Fixes the order only when all RSVPs have loaded. Before, only the user's own one may be known.
  const next =
    eventAttendance && areOthersKnown
      ? updateSnapshot(snapshot, eventAttendance, hostIds)
      : snapshot
  if (next !== snapshot) setSnapshot(next)
  const attendance = eventAttendance ?? noAttendance
  return {
    attendeeCount: countAttendees(attendance, hostIds),
    rows: next ? buildAttendanceRows(next, attendance, filter) : [],
    snapshot: next,
  }
}

/** The check-in list for hosts. */
export function EventAttendanceList() {
  const logger = useLoggingService()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  const [filter, setFilter] = useState('')
  const [isSearchingGroup, setIsSearchingGroup] = useState(false)
  const debouncedFilter = useDebouncedText(filter, 200)
  // Kept here, so that switching to the search in the whole group and back doesn't reorder the rows.
  const list = useAttendanceRows(debouncedFilter)
  const communityId = event?.communityId ?? ''
  useMemberMetricsListener(communityId, useCanReadCheckIns(communityId))
  useEffect(() => void WarmUpFunction('events-checkInAttendee', logger), [logger])

  return (
    <View style={styles.screen}>
      <View style={styles.filter}>
        <SearchInput
          onChangeText={text => {
            setFilter(text)
            if (!text) setIsSearchingGroup(false)
          }}
          placeholder={t('shared:filterByName')}
          testID={TestId.EventAttendance_Filter}
          value={filter}
        />
      </View>
      {isSearchingGroup ? (
        <EventAttendanceSearch filter={debouncedFilter} />
      ) : (
        <Attendees
          {...list}
          onExpand={
            debouncedFilter && event?.communityId
              ? () => {
                  logger.logEvent(AnalyticsEvent.Events_TakeAttendance_ExpandSearch, {eventId})
                  setIsSearchingGroup(true)
                }
              : undefined
          }
        />
      )}
    </View>
  )
}

type AttendeesProps = ReturnType<typeof useAttendanceRows> & {onExpand?: () => void}

function Attendees({attendeeCount, onExpand, rows, snapshot}: AttendeesProps) {
  const [{event, eventId}] = useContext(ActiveEventContext)
  const statuses = useGroupMembershipStatuses(event?.communityId ?? '')
  const others = snapshot?.others ?? []
  const going = useSelector((state: RootState) => selectEventRsvps(state, eventId).going)
  const goingCount = going.filter(userId => !others.includes(userId)).length
  const {t} = useTranslation()

  const renderHeader = (kind: 'going' | 'others' | 'results') => {
    if (kind === 'results')
      return (
        <ZorviTypography style={styles.header}>
          {t('eventAttendances:searchResults')}
        </ZorviTypography>
      )
    const color = {color: <ZorviTypography color={NewPalette.primary.dark} />}
    return (
      <View style={styles.header}>
        <ZorviTypography variant="caption-medium">
          {kind === 'going'
            ? t('eventAttendances:goingList', {number: goingCount})
            : t('eventAttendances:othersList', {number: others.length})}
        </ZorviTypography>
        {kind === 'going' && (
          <ZorviTypography variant="caption-medium">
            <TranslatedMarkup
              components={color}
              i18nKey="eventAttendances:attendeeCount"
              values={{count: attendeeCount}}
            />
          </ZorviTypography>
        )}
      </View>
    )
  }
  return (
    <KeyboardAwareList
      ListEmptyComponent={<Spinner style={styles.waiting} />}
      ListFooterComponent={
        <View style={{padding: StyleConstants.SPACING, paddingBottom: 100}}>
          {onExpand && (
            <NewZorviButton
              label={t('eventAttendances:searchEntireGroup')}
              mode="outlined"
              onPress={onExpand}
              size="medium"
            />
          )}
        </View>
      }
      data={rows}
      keyExtractor={row => (row.kind === 'person' ? row.userId : row.kind)}
      keyboardShouldPersistTaps="handled"
      renderItem={({index, item}) =>
        item.kind === 'person' ? (
          <EventAttendanceListItem
            membershipStatus={statuses[item.userId]}
            mode="onlyAttendees"
            testID={`attendance-item-${index + 1}`}
            userId={item.userId}
          />
        ) : (
          renderHeader(item.kind)
        )
      }
    />
  )
}

/** Finds any member of the group, to check in members who haven't registered. */
function EventAttendanceSearch({filter}: {filter: string}) {
  const [{event}] = useContext(ActiveEventContext)
  const communityId = event?.communityId ?? ''
  const members = useGroupMembers(communityId)
  const statuses = useGroupMembershipStatuses(communityId)
  const mayInvite = useHasRolePermission({communityId, permission: 'invitesCreate'})
  const {t} = useTranslation()
  const [isInviting, invite, close] = useZorviDialogState()

  const candidates = useMemo(
    () =>
      sortBySearchName(
        Object.entries(members).map(([userId, {fullName}]) => ({
          key: NormalizeForSearch(fullName),
          userId,
        })),
        ({key}) => key,
      ),
    [members],
  )
  const normalizedFilter = NormalizeForSearch(filter)
  const found = normalizedFilter ? candidates.filter(({key}) => key.includes(normalizedFilter)) : []
  return (
    <>
      <KeyboardAwareList
        ListFooterComponent={
          <View style={{padding: StyleConstants.SPACING, paddingBottom: 50}}>
            {mayInvite && (
              <NewZorviButton
                IconLeft={UserPlus}
                label={t('eventAttendances:inviteSomeOneNew')}
                mode="text"
                onPress={() => {
                  Keyboard.dismiss()
                  invite()
                }}
                size="medium"
              />
            )}
          </View>
        }
        data={found}
        keyExtractor={({userId}) => userId}
        keyboardShouldPersistTaps="handled"
        renderItem={({index, item: {userId}}) => (
          <EventAttendanceListItem
            membershipStatus={statuses[userId]}
            mode="allMembers"
            testID={`${TestId.EventAttendance_SearchResult}-${index + 1}`}
            userId={userId}
          />
        )}
      />
      <InviteMembersMenu context="eventAttendance" onDismiss={close} visible={isInviting} />
    </>
  )
}

const styles = StyleSheet.create({
  filter: {padding: StyleConstants.SPACING},
  header: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    padding: StyleConstants.SPACING,
    textTransform: 'uppercase',
  },
  screen: {flex: 1},
  waiting: {marginTop: StyleConstants.SPACING},
})
