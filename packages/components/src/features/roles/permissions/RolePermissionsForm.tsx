import {useQueryClient} from '@tanstack/react-query'
import ClipboardCheck from 'lucide-react-native/icons/clipboard-check'
import Globe from 'lucide-react-native/icons/globe'
import Lock from 'lucide-react-native/icons/lock'
import Zap from 'lucide-react-native/icons/zap'
import {useEffect} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {IncrementCommunityImpression} from '@/model/analytics/counters'
import {InvalidateCommunityChecklist} from '@/model/groups/useFetchCommunityChecklist'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {ResolvePermissionStrings} from '@/model/roles/ResolvePermissionStrings'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviSelector} from '@/ui/choices/NewZorviSelector'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {RoleSelector} from '../picker/RoleSelector'
import {permissionEntries} from './permissionForm'
import {usePermissionsForm} from './usePermissionsForm'

export function RolePermissionsForm() {
  const {t} = useTranslation()
  const closeScreen = useCloseScreen()
  const form = usePermissionsForm()
  const {communityId, guard, hasFailed, isSaving, refetch, setValue, submit, values} = form
  useTrackVisit(communityId)

  if (hasFailed) return <RetryNote onRetry={() => void refetch()} />
  if (!values) return <LoadingScreen />

  const save = async () => {
    if (await submit()) closeScreen()
  }
  return (
    <>
      <LeaveGuard {...guard} />
      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.field}>
          <ZorviTypography role="heading" style={styles.title} variant="body1-semibold">
            {t('permissions:newMemberApproval')}
          </ZorviTypography>
          <NewZorviSelector
            items={{
              automatic: {
                Icon: Zap,
                description: t('permissions:newMemberApprovedAutomaticallyDescription'),
                title: t('permissions:automatic'),
              },
              manual: {
                Icon: ClipboardCheck,
                description: t('permissions:newMemberApprovedManuallyDescription'),
                title: t('permissions:required'),
              },
            }}
            onChange={policy => setValue('newMemberApprovalPolicy', policy)}
            title={t('permissions:newMemberApproval')}
            value={values.newMemberApprovalPolicy}
          />
        </View>
        {permissionEntries.map(([permission, list]) => {
          const {description, name} = ResolvePermissionStrings(permission)
          const isRestricted = values[list].length > 0
          return (
            <View key={permission} style={styles.field}>
              <View>
                <ZorviTypography role="heading" variant="body1-semibold">
                  {name}
                </ZorviTypography>
                <ZorviTypography color={NewPalette.grey[950]} variant="body2-regular">
                  {description}
                </ZorviTypography>
              </View>
              <RoleSelector
                Icon={isRestricted ? Lock : Globe}
                communityId={communityId}
                description={t(isRestricted ? 'shared:restricted' : 'members:allMembers')}
                mode="permissions"
                onChange={roleIds => setValue(list, roleIds)}
                testID={`${TestId.PermissionSettings}${permission}`}
                title={name}
                value={values[list]}
              />
            </View>
          )
        })}
      </ScrollView>
      <StickyBottomView visible={guard.hasUnsavedChanges || isSaving}>
        <View style={styles.saveBar}>
          <NewZorviButton busy={isSaving} label={t('shared:save')} onPress={save} size="large" />
        </View>
      </StickyBottomView>
    </>
  )
}

/**
 * Counts the visit. Refreshes the group's checklist on leaving, because saved permissions may
 * complete a step.
 */
const useTrackVisit = (communityId: string) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  useEffect(() => {
    void dispatch(IncrementCommunityImpression(communityId, 'GroupAdmin_Permissions'))
    return () => void InvalidateCommunityChecklist(communityId, queryClient)
  }, [communityId, dispatch, queryClient])
}

const styles = StyleSheet.create({
  content: {
    gap: 2 * StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
    paddingBottom: 160,
  },
  field: {gap: 8},
  saveBar: {padding: StyleConstants.SPACING},
  title: {textTransform: 'capitalize'},
})
