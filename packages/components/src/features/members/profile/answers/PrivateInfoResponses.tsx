/*
 * Shows a member's private answers to the questions a group asks, with a retry note when reading
 * them fails. The group's settings decide which questions are listed, the query supplies the
 * answers, and listPrivateAnswers joins the two into label and value pairs. Admins see the
 * answers; members viewing themselves also get ways to open the editor.
 */
import Pen from 'lucide-react-native/icons/pen'
import {StyleSheet, View} from 'react-native'
import {usePrivateInfoQuery} from '@/model/account/privateInfo/usePrivateInfoQuery'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {UserProfileLabel} from '../UserProfileLabel'
import {listPrivateAnswers} from './privateAnswers'
import {useCloseModalsAndOpen} from './useCloseModalsAndOpen'

type PrivateInfoResponsesProps = {
  communityId: string
  /** False for users who are neither members nor asking to join: reading their answers always fails. */
  isInGroup: boolean
  isSelf: boolean
  userId: string
}

/** The member's private answers to the group's questions, visible to admins and the member. */
export function PrivateInfoResponses({
  communityId,
  isInGroup,
  isSelf,
  userId,
}: PrivateInfoResponsesProps) {
  const {t} = useTranslation()
  const openEditor = usePrivateInfoEditor(communityId)
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  const canRead = isAdmin || isSelf
  const requestedFields = useCommunityProfile(communityId)?.newMemberSettings ?? {}
  // Hooks must run on every render, so a viewer without access is handled through the argument
  // here and by the early return below, not by skipping the call.
  const query = usePrivateInfoQuery(canRead ? communityId : '', userId)
  const {data: info} = query
  // The error count stays above zero while a retry is running, so the note remains in place and
  // can show itself as busy. Once data arrives, info is defined and the note goes away.
  const hasFailed = info === undefined && query.errorUpdateCount > 0
  // Lists each requested field even if its answer is missing, with '' as the value. An empty list
  // therefore means that the group asks nothing. Custom questions may share a label, which is why
  // the keys below include the index.
  const answers = listPrivateAnswers(requestedFields, info ?? {})
  // Renders nothing while the answers load, rather than showing them as missing.
  if (!canRead || answers.length === 0) return null
  // Without data, only a failed read for someone in the group gets past this line, to show the
  // retry note. A first load still under way and a failure for an outsider both render nothing.
  if (info === undefined && !(hasFailed && isInGroup)) return null
  return (
    <View style={styles.block}>
      <HorizontalSeparator />
      <View style={styles.answers} testID={TestId.PrivateInfo_Container}>
        <View>
          <UserProfileLabel label={t('shared:private')} />
          <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
            {t('shared:adminOnlyViewable')}
          </ZorviTypography>
        </View>
        {hasFailed && <RetryNote isBusy={query.isFetching} onRetry={query.refetch} />}
        {(hasFailed ? [] : answers).map(({label, value}, index) => (
          <OnePrivateInfoResponse
            communityId={communityId}
            isSelf={isSelf}
            key={`${label}${index}`}
            label={label}
            value={value}
          />
        ))}
      </View>
      {isSelf && (
        <NewZorviButton
          IconLeft={Pen}
          label={t('shared:edit')}
          mode="outlined"
          onPress={openEditor}
          size="large"
          testID={TestId.UserProfile_EditPrivateInfo}
        />
      )}
    </View>
  )
}

/**
 * Shared by the edit button and the links at unanswered questions, so both lead to the same
 * group's private info settings.
 */
const usePrivateInfoEditor = (communityId: string) => {
  const closeModalsAndOpen = useCloseModalsAndOpen()
  return () => closeModalsAndOpen(ZorviLinks.MyAccount_GroupSettings_PrivateInfo(communityId))
}

type OnePrivateInfoResponseProps = {
  communityId: string
  isSelf: boolean
  label: string
  value: string
}

/**
 * Has three outcomes: a given answer is shown as text, a blank one becomes an edit link for the
 * member, and other viewers read that there is no response.
 */
export function OnePrivateInfoResponse({
  communityId,
  isSelf,
  label,
  value,
}: OnePrivateInfoResponseProps) {
  const {t} = useTranslation()
  const openEditor = usePrivateInfoEditor(communityId)
  return (
    <View>
      <ZorviTypography color={NewPalette.grey[950]} variant="body2-medium">
        {label}
      </ZorviTypography>
      {value !== '' ? (
        <ZorviTypography>{value}</ZorviTypography>
      ) : isSelf ? (
        <ZorviTypography color={NewPalette.secondary.base} onPress={openEditor} role="link">
          {t('userProfile:editPrivateInfo')}
        </ZorviTypography>
      ) : (
        <ZorviTypography color={NewPalette.grey[500]}>{t('shared:noResponse')}</ZorviTypography>
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  answers: {gap: StyleConstants.SPACING},
  block: {gap: StyleConstants.SPACING},
})
