import {useQueryClient} from '@tanstack/react-query'
import Plus from 'lucide-react-native/icons/plus'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {
  type CommunityState,
  CommunityStateQueryKey,
  useCommunityStateQuery,
} from '@/model/groups/useCommunityStateQuery'
import {swapRoles} from '@/model/roles/rolePatches'
import {useRoleAssignmentsQuery} from '@/model/roles/roleQueries'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ReorderContextProvider} from '@/ui/reorder/ReorderContext'
import {ReorderDismissable} from '@/ui/reorder/ReorderDismissable'
import {ReorderHelper} from '@/ui/reorder/ReorderHelper'
import {ReorderItem} from '@/ui/reorder/ReorderItem'
import {ReorderPrompt} from '@/ui/reorder/ReorderPrompt'
import type {ItemSwap} from '@/ui/reorder/useSwapItemsMutation'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {EditRoleModal} from '../editor/EditRoleModal'
import {useVisibleRoles} from '../useVisibleRoles'
import {RoleCard} from './RoleCard'

/** The active group's roles. Admins reorder them by swapping two. */
export function MemberRoles() {
  const {t} = useTranslation()
  const communityId = useSelector(selectActiveCommunityId)
  const roles = useVisibleRoles(communityId)
  const {data: assignments, refetch: refetchAssignments} = useRoleAssignmentsQuery({communityId})
  const swapInCache = useSwapInCache(communityId)
  const [isCreating, startCreating, stopCreating] = useZorviDialogState()
  const [barHeight, setBarHeight] = useState(0)
  return (
    <ReorderContextProvider contentType="roles" enabled={roles.length > 1} onMutate={swapInCache}>
      <ReorderDismissable>
        <FlatList
          ListHeaderComponent={
            <View>
              <ZorviTypography role="heading" variant="title2-semibold">
                {t('roles:organizeRoles')}
              </ZorviTypography>
              <ZorviTypography color={NewPalette.grey[950]} style={styles.explainer}>
                {t('roles:useRolesToOffer')}
              </ZorviTypography>
              <ReorderPrompt />
            </View>
          }
          ListEmptyComponent={<RolesLoadingState communityId={communityId} />}
          contentContainerStyle={styles.content}
          data={roles}
          keyExtractor={({id}) => id}
          renderItem={({item: role}) => (
            <ReorderItem id={role.id}>
              {reorderProps => (
                <RoleCard
                  {...reorderProps}
                  memberCount={
                    assignments ? (assignments[role.id]?.memberUserIds?.length ?? 0) : undefined
                  }
                  onOpen={() => void refetchAssignments()}
                  role={role}
                />
              )}
            </ReorderItem>
          )}
        />
      </ReorderDismissable>
      <ReorderHelper bottomOffset={barHeight} />
      <StickyBottomView onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
        <View style={styles.bar}>
          <NewZorviButton
            IconLeft={Plus}
            label={t('roles:addRole')}
            onPress={startCreating}
            size="large"
            testID={TestId.MemberRoles_Add}
          />
        </View>
      </StickyBottomView>
      <EditRoleModal onDismiss={stopCreating} visible={isCreating} />
    </ReorderContextProvider>
  )
}

/** Every group has at least one role, so an empty list means that they are loading or failed to load. */
function RolesLoadingState({communityId}: {communityId: string}) {
  const {isError, isFetching, refetch} = useCommunityStateQuery({communityId})
  return isError ? (
    <RetryNote isBusy={isFetching} onRetry={() => void refetch()} />
  ) : (
    <>
      <Spinner size="large" />
      <SlowLoadingNote />
    </>
  )
}

const useSwapInCache = (communityId: string) => {
  const queryClient = useQueryClient()
  return ({itemId, otherItemId}: ItemSwap) =>
    void queryClient.setQueryData<CommunityState | null>(
      CommunityStateQueryKey(communityId),
      state => state && swapRoles(state, itemId, otherItemId),
    )
}

const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING, paddingBottom: 150},
  explainer: {paddingBottom: StyleConstants.SPACING, paddingTop: 8},
})
