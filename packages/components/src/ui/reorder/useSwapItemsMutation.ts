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
  /** Makes the two trade places on screen, before the back end has answered. */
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
    // Offline the request fails at once, instead of changing the order hours later.
    networkMode: 'always',
    onError: (error, swap) => {
      // The same swap once more puts both back.
      onMutate?.(swap)
      showSnackbar({
        text: t(refusalKey(error) ?? 'shared:genericErrorTryAgainLater'),
        variant: 'danger',
      })
    },
    onMutate,
    onSettled: () => {
      // After a time-out the back end may have made a swap all the same: after the last, its order counts.
      if (queryClient.isMutating({mutationKey}) > 1) return
      void queryClient.invalidateQueries({queryKey: CommunityStateQueryKey(communityId)})
    },
    onSuccess: () => onSuccess?.(),
    // In another order, the same swaps lead to another one.
    scope: {id: mutationKey.join()},
  })
}
