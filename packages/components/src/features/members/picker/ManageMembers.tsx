import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import Search from 'lucide-react-native/icons/search'
import {type ComponentProps, type ReactElement, useContext, useState} from 'react'
import {Keyboard, Pressable, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {Spacer} from '@/ui/layout/Spacer'
import {FlatList} from '@/ui/lists/FlatList'
import {KeyboardAwareList} from '@/ui/lists/KeyboardAwareList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {
  chooseUsers,
  MemberAndRolePickerContext,
  type PickerEntityType,
} from './MemberAndRolePickerContext'
import {MemberListRenderedItem} from './MemberListRenderedItem'
import {MemberPickerModal} from './MemberPickerModal'
import {pickerTexts} from './pickerTexts'
import {useMembersByName} from './useMembersByName'

type ManageMembersProps = {
  /**
   * Rendered as the list's header, so that both scroll together. The list then fills the available
   * height and is always open, which virtualizes long lists.
   */
  headerContent?: ReactElement
  /** The list opens in a modal. */
  asModal?: boolean
  description?: string
  /** Keeps the list open. */
  expanded?: boolean
  memberType: PickerEntityType
  members?: ReadonlySet<string>
  /** Called when a member is pressed in a read-only list. */
  onMemberPress?: (userId: string) => void
  showAddMemberInput?: boolean
  showRemoveIcon?: boolean
}

/** Longer lists start collapsed. */
const maxExpandedCount = 6

/** A list of members that the user can add to and remove from. The surrounding form saves it. */
export function ManageMembers({
  headerContent,
  asModal = false,
  description,
  expanded = false,
  memberType,
  members,
  onMemberPress,
  showAddMemberInput = true,
  showRemoveIcon = true,
}: ManageMembersProps) {
  const {t} = useTranslation()
  const count = members?.size ?? 0
  const [isListOpen, setIsListOpen] = useState<boolean>()
  if (isListOpen === undefined && members && !asModal) setIsListOpen(count <= maxExpandedCount)
  const [isPicking, startPicking, stopPicking] = useZorviDialogState()
  const openPicker = () => {
    // Only one modal is open at a time.
    if (asModal) setIsListOpen(false)
    startPicking()
  }

  const canToggle = count > 0 && !expanded && memberType !== 'roleMember'
  const Chevron = isListOpen ? ChevronDown : ChevronRight
  const title = {
    roleMember: () => t('screenTitles:members'),
    threadModerator: () => t('topics:moderatorsCount', {count}),
    threadParticipant: () => t('topics:participantsCount', {count}),
  }[memberType]()
  const header = (
    <View>
      <Pressable
        aria-expanded={canToggle ? isListOpen === true : undefined}
        disabled={!canToggle}
        onPress={() => setIsListOpen(!isListOpen)}
        role={canToggle ? 'button' : undefined}
      >
        <View style={styles.title}>
          <ZorviTypography variant="body1-medium">{title}</ZorviTypography>
          {canToggle && <Chevron color={NewPalette.fg} size={16} />}
        </View>
        {description ? (
          <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
            {description}
          </ZorviTypography>
        ) : null}
      </Pressable>
      <Spacer size={8} />
      {showAddMemberInput && <AddField memberType={memberType} onOpen={openPicker} />}
    </View>
  )
  const picker = (
    <MemberPickerModal entityType={memberType} onDismiss={stopPicking} visible={isPicking} />
  )
  const pressMember = (userId: string) => {
    if (asModal) setIsListOpen(false)
    onMemberPress?.(userId)
  }
  const onPress = showAddMemberInput ? openPicker : pressMember
  const listProps = {memberType, members, onPress, showRemoveIcon}
  if (headerContent) {
    return (
      <>
        <MemberList
          {...listProps}
          header={
            <>
              {headerContent}
              {header}
            </>
          }
        />
        {picker}
      </>
    )
  }
  return (
    <View>
      {header}
      {asModal ? (
        <NativeModal
          closeButton
          onDismiss={() => setIsListOpen(false)}
          title={t('shared:members')}
          visible={isListOpen === true}
        >
          <MemberList {...listProps} />
        </NativeModal>
      ) : (
        (isListOpen || expanded) && <MemberList {...listProps} />
      )}
      {picker}
    </View>
  )
}

type AddFieldProps = {memberType: PickerEntityType; onOpen: () => void}

function AddField({memberType, onOpen}: AddFieldProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const press = () => {
    const isTyping = Keyboard.isVisible()
    if (isTyping) Keyboard.dismiss()
    logger.logEvent(AnalyticsEvent.MemberPicker_Open, {memberType})
    // Opening the modal before the keyboard has closed would misplace it.
    if (isTyping) setTimeout(onOpen, 500)
    else onOpen()
  }
  return (
    <>
      <NewZorviTextInput
        LeftIcon={Search}
        onPress={press}
        placeholder={t(pickerTexts[memberType].add)}
        presentationOnly
        testID={TestId.MemberPicker_Open}
      />
      <Spacer />
    </>
  )
}

type MemberListProps = Pick<ManageMembersProps, 'memberType' | 'members' | 'showRemoveIcon'> & {
  header?: ReactElement
  onPress: (userId: string) => void
}

function MemberList({header, memberType, members, onPress, showRemoveIcon}: MemberListProps) {
  const logger = useLoggingService()
  const activeUserId = useSelector(selectActiveUserId)
  const [, setPickerState] = useContext(MemberAndRolePickerContext)
  const userIds = useMembersByName(members)
  const remove = (userId: string) => {
    logger.logEvent(AnalyticsEvent.MemberPicker_Remove, {memberType, userId})
    setPickerState(
      chooseUsers(
        memberType,
        userIds.filter(id => id !== userId),
      ),
    )
  }
  const list: ComponentProps<typeof FlatList<string>> = {
    data: userIds,
    initialNumToRender: 20,
    keyExtractor: userId => userId,
    keyboardDismissMode: 'on-drag',
    keyboardShouldPersistTaps: 'handled',
    maxToRenderPerBatch: 20,
    renderItem: ({item}) => (
      <MemberListRenderedItem
        activeUserId={activeUserId}
        onPress={onPress}
        onRemove={remove}
        showRemoveIcon={showRemoveIcon}
        userId={item}
      />
    ),
  }
  if (!header) return <FlatList {...list} />
  return (
    <KeyboardAwareList
      {...list}
      ListHeaderComponent={header}
      contentContainerStyle={styles.content}
      hasBottomBar
      // Makes room for the form's save button, which moves up with the keyboard.
      keyboardOffset={120}
    />
  )
}

const styles = StyleSheet.create({
  content: {padding: StyleConstants.SPACING},
  title: {...ViewStyles.Row, gap: 4},
})
