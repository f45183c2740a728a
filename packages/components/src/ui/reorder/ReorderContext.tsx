import {createContext, type ReactNode, useState} from 'react'
import {LayoutAnimation, Platform} from 'react-native'
import {useSelector} from 'react-redux'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {Motion} from '@/ui/look/Motion'
import {
  type ReorderContentType,
  type SwapItemsOptions,
  useSwapItemsMutation,
} from './useSwapItemsMutation'

export type ReorderState = {
  contentType?: ReorderContentType
  enabled: boolean
  onDismiss: () => void
  /** Selects an item, or swaps it with the item that is already selected. */
  onSelectItem: (itemId: string) => void
  /** Empty if no item is selected. */
  selectedItemId: string
  /** Id of the counter that shows whether the user has reordered items before. */
  userInteractionId: string
}

export const ReorderContext = createContext<ReorderState>({
  enabled: false,
  onDismiss: () => {},
  onSelectItem: () => {},
  selectedItemId: '',
  userInteractionId: '',
})

const userInteractionIds: Record<ReorderContentType, string> = {
  benefits: 'Benefits_HideReorderHelper',
  roles: 'Roles_HideReorderHelper',
}

const animateNextLayout = () => {
  if (Platform.OS === 'web' || Motion.isReduced()) return
  const {Properties, Types} = LayoutAnimation
  LayoutAnimation.configureNext({
    create: {property: Properties.opacity, type: Types.easeInEaseOut},
    duration: 500,
    update: {type: Types.easeInEaseOut},
  })
}

type ReorderContextProviderProps = Omit<SwapItemsOptions, 'communityId'> & {
  children?: ReactNode
  enabled: boolean
}

/** Lets an admin select an item of a list and swap it with another. */
export function ReorderContextProvider({
  children,
  contentType,
  enabled,
  onMutate,
  onSuccess,
}: ReorderContextProviderProps) {
  const dispatch = useAppDispatch()
  const communityId = useSelector(selectActiveCommunityId)
  const [selectedItemId, setSelectedItemId] = useState('')
  const userInteractionId = userInteractionIds[contentType] ?? ''
  const {mutate: swap} = useSwapItemsMutation({
    communityId,
    contentType,
    onMutate,
    onSuccess: () => {
      if (userInteractionId) void dispatch(IncrementUserInteraction(userInteractionId))
      onSuccess?.()
    },
  })

  const selectItem = (itemId: string) => {
    if (!selectedItemId) {
      setSelectedItemId(itemId)
      return
    }
    setSelectedItemId('')
    animateNextLayout()
    swap({itemId: selectedItemId, otherItemId: itemId})
  }

  const state: ReorderState = {
    contentType,
    enabled,
    onDismiss: () => setSelectedItemId(''),
    onSelectItem: selectItem,
    selectedItemId,
    userInteractionId,
  }
  return <ReorderContext.Provider value={state}>{children}</ReorderContext.Provider>
}
