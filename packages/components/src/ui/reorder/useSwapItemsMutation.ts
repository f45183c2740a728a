import {useMutation, useQueryClient} from '@tanstack/react-query'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {useTranslation} from '@/translations/useTranslation'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'

export type ReorderContentType = 'benefits' | 'roles'

export type ItemSwap = {itemId: string; otherItemId: string}

export type SwapItemsOptions = {
  communityId: string
  contentType: ReorderContentType
  /** Optimistic update: swaps the items on screen before the request finishes. */
  onMutate?: (swap: ItemSwap) => void
  onSuccess?: () => void
}

export const useSwapItemsMutation = ({
  communityId,
  contentType,
  onMutate,
  onSuccess,
}: SwapItemsOptions) => {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const queryClient = useQueryClient()
  const showSnackbar = useShowSnackbar()
  const mutationKey = ['swapItems', communityId, contentType]
  return useMutation({
    mutationFn: (swap: ItemSwap) =>
      FirebaseFunctionsCallable({
        logger,
        name: 'content-swapItemsOrder',
        payload: {communityId, contentType, ...swap},
      }),
    mutationKey,
    // Offline, the request fails immediately instead of being retried hours later.
    networkMode: 'always',
    onError: (error, swap) => {
      // Swapping again restores the order.
      onMutate?.(swap)
      showSnackbar({
        text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
        variant: 'danger',
      })
    },
    onMutate,
    onSettled: () => {
      // After a timeout, the back end may still have made the swap. Once all swaps are done, its order is
      // loaded.
      if (queryClient.isMutating({mutationKey}) > 1) return
      void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
    },
    onSuccess: () => onSuccess?.(),
    // Runs the requests one after the other, since their order matters.
    scope: {id: mutationKey.join()},
  })
}
