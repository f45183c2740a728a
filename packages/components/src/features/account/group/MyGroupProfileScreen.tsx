import {useRoute} from '@react-navigation/native'
import {useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {GroupListItem} from '@/features/members/profile/GroupListItem'
import {UserProfileLabel} from '@/features/members/profile/UserProfileLabel'
import {formatMonth} from '@/model/account/memberSince'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {selectActiveCommunitySettings} from '@/model/groups/communitiesSelectors'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useMaybeUpdateActiveCommunity} from '@/model/groups/useMaybeUpdateActiveCommunity'
import {makeCommunityIcebreakerSpecSelector} from '@/model/members/icebreakerSelectors'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {isJapanese} from '@/translations/isJapanese'
import {titleCase} from '@/translations/textHelpers'
import {useTranslation} from '@/translations/useTranslation'
import {ConfirmButton} from '@/ui/buttons/ConfirmButton'
import {MaybeAddCard} from '@/ui/cards/MaybeAddCard'
import {SelectButton} from '@/ui/choices/SelectButton'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {profileLeaveTexts} from '../leaveTexts'
import {answerKey} from './groupProfileForm'
import {MonthYearPicker} from './MonthYearPicker'
import {useSaveGroupProfile, useStoredGroupProfile} from './useGroupProfile'

/** The member's profile within one group, in addition to the public profile. */
export function MyGroupProfileScreen() {
  const {communityId} = useRoute<RouteOf<'MyGroupProfileScreen'>>().params
  if (useMaybeUpdateActiveCommunity(communityId)) return <LoadingScreen />
  return (
    <View style={SharedStyles.screenContainer}>
      <CommunityContextProvider communityId={communityId}>
        <MyGroupProfile />
      </CommunityContextProvider>
    </View>
  )
}

const useGroupProfileListeners = (communityId: string) => {
  const dispatch = useAppDispatch()
  const userId = useSelector(selectActiveUserId)
  useEffect(() => {
    dispatch(UserSettingsFirebase.AttachListenerForMemberFieldSpecs(communityId))
    dispatch(MembersFirebase.LoadMemberFieldResponsesForCommunity(communityId, userId))
    dispatch(MembersFirebase.AttachActiveCommunityMemberListener(communityId, userId))
  }, [communityId, dispatch, userId])
}

function MyGroupProfile() {
  const navigation = useZorviNavigation()
  const {communityId, communityProfile} = useContext(CommunityContext)
  useGroupProfileListeners(communityId)
  const settings = useSelector(selectActiveCommunitySettings)
  const isPrivate = Boolean(settings?.isPrivate)
  const [selectQuestions] = useState(makeCommunityIcebreakerSpecSelector)
  const questions = useSelector((state: RootState) => selectQuestions(state, communityId))
  const {t} = useTranslation()
  const [isPickerOpen, openPicker, closePicker] = useZorviDialogState()
  const stored = useStoredGroupProfile(communityId, questions)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const isRemoved = useSelector(selectUserSettingsFetched) && !communityIds.includes(communityId)
  const {changes, guard, isSaving, setValue, submit, values, hasSaveFailed} = useRecordForm({
    record: stored,
    save: useSaveGroupProfile(communityId),
  })
  // Ignores answers whose question has been deleted meanwhile.
  const hasChanges = Object.keys(changes).some(field => stored && field in stored)
  // Confirming the date in the picker enables saving, even if the date is the same as before.
  const [isDateConfirmed, setIsDateConfirmed] = useState(false)
  const isSavable = hasChanges || isDateConfirmed || hasSaveFailed
  const save = async () => {
    if (await submit()) setIsDateConfirmed(false)
  }
  const communityName = communityProfile?.communityName ?? ''
  const asksForPrivateInfo = Object.values(communityProfile?.newMemberSettings ?? {}).some(Boolean)
  const month = String(values?.memberSinceMonth ?? '')
  const year = Number(values?.memberSinceYear ?? 0)
  const date = isJapanese() ? `${year}年${formatMonth(month)}` : `${formatMonth(month)} ${year}`
  const joinedAt = month && year ? date : t('userProfile:tapToSet')

  return (
    <>
      <LeaveGuard
        hasUnsavedChanges={isSavable}
        isSaving={guard.isSaving}
        texts={profileLeaveTexts}
      />
      <MobileHeader
        left={<BackButton />}
        right={
          <ConfirmButton
            onPress={() => void save()}
            showActivityIndicator={isSaving}
            testID={TestId.MyProfile_Save}
            visible={isSavable}
          />
        }
        title={t('shared:myProfile')}
      />
      {values ? (
        <ZorviScrollView keyboardShouldPersistTaps="handled">
          <ZorviContainer maxWidth="xs" style={styles.content}>
            <GroupListItem communityProfile={communityProfile} />
            <MaybeAddCard>
              <View style={styles.fields}>
                <ZorviTypography>
                  {t('userProfile:helpOthersGetToKnowYou', {communityName})}
                </ZorviTypography>
                <View style={styles.field}>
                  <ZorviTypography>{t('userProfile:whenJoinTheGroup')}</ZorviTypography>
                  <SelectButton
                    isOpen={isPickerOpen}
                    name={[t('userProfile:whenJoinTheGroup'), joinedAt]}
                    onOpen={openPicker}
                    style={styles.time}
                  >
                    <ZorviTypography>
                      {joinedAt}
                      {'  ▼'}
                    </ZorviTypography>
                  </SelectButton>
                </View>
                {asksForPrivateInfo && (
                  <View style={styles.field}>
                    <UserProfileLabel label={t('newMemberOnboardings:privateInfoForAdmin')} />
                    <ZorviTypography
                      color={NewPalette.secondary.base}
                      onPress={() =>
                        navigation.goToDeepLink(
                          ZorviLinks.MyAccount_GroupSettings_PrivateInfo(communityId),
                        )
                      }
                      testID={TestId.UserProfile_EditPrivateInfo}
                    >
                      {t('userProfile:editPrivateInfo')}
                    </ZorviTypography>
                  </View>
                )}
                {questions.map(({fieldId = '', prompt = ''}) => (
                  <NewZorviTextInput
                    autoCapitalize="sentences"
                    key={fieldId}
                    label={titleCase(prompt)}
                    multiline
                    onChangeText={text => setValue(answerKey(fieldId), text)}
                    value={String(values[answerKey(fieldId)] ?? '')}
                  />
                ))}
                {settings && (
                  <SwitchControl
                    description={t(
                      isPrivate
                        ? 'userProfile:sinceCommunityIsPrivate'
                        : values.isShown
                          ? 'userProfile:groupIsShown'
                          : 'userProfile:groupIsHidden',
                      {communityName},
                    )}
                    onValue={isShown => setValue('isShown', isShown)}
                    switchHidden={isPrivate}
                    title={t('userProfile:groupVisibility')}
                    value={Boolean(values.isShown)}
                  />
                )}
              </View>
            </MaybeAddCard>
          </ZorviContainer>
        </ZorviScrollView>
      ) : isRemoved ? (
        <ZorviTypography align="center" role="status" style={styles.content}>
          {t('groupSettings:noLongerMember', {name: communityName})}
        </ZorviTypography>
      ) : (
        <LoadingScreen />
      )}
      {isPickerOpen && (
        <MonthYearPicker
          initialMonth={month}
          initialYear={year}
          onDismiss={closePicker}
          onUpdate={(newMonth, newYear) => {
            setValue('memberSinceMonth', newMonth)
            setValue('memberSinceYear', newYear)
            setIsDateConfirmed(true)
          }}
          title={t('userProfile:whenJoin', {communityName})}
          visible
        />
      )}
    </>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  field: {gap: StyleConstants.SPACING / 2},
  fields: {gap: 24},
  time: {alignSelf: 'flex-start', borderRadius: 8, borderWidth: 0.5, padding: 8},
})
