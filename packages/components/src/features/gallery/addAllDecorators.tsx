import {combineReducers, configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {type ReactNode, useState} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import type {Decorator, StoryGroup} from '@/ui/gallery/storyGroup'
import {MaterialTheme} from '@/ui/look/MaterialTheme'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'
import {OverlayHost} from '@/ui/overlays/layers/OverlayHost'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {FullScreenToastContextProvider} from '@/ui/overlays/useFullScreenToast'
import {TestData} from './TestData'

/** Reducers count on all fields of their slices: the samples lie over the first ones. */
const createStoryStore = (given: readonly UnknownAction[]) => {
  const reducer = combineReducers(sharedRootReducerConfig())
  const first = reducer(undefined, {type: 'gallery/Started'})
  const store = configureStore({
    middleware: getDefaultMiddleware =>
      getDefaultMiddleware({immutableCheck: false, serializableCheck: false}),
    preloadedState: {
      ...first,
      communities: {...first.communities, ...TestData.communities},
      communityProfiles: {...first.communityProfiles, ...TestData.communityProfiles},
      events: {...first.events, ...TestData.events},
      marketplaces: {...first.marketplaces, ...TestData.marketplaces},
      userProfiles: {...first.userProfiles, ...TestData.userProfiles},
    },
    reducer,
  })
  given.forEach(store.dispatch)
  return store
}

export const withStore = (given: readonly UnknownAction[] = []): Decorator =>
  function WithStore({children}) {
    const [store] = useState(() => createStoryStore(given))
    return <Provider store={store}>{children}</Provider>
  }

const carryNothing = (content: ReactNode) => content

/** What a story shows above itself ends at its own edges, and belongs to no group of the app's. */
export function WithOverlays({children}: {children: ReactNode}) {
  return (
    <MaterialTheme>
      <OverlayContexts value={carryNothing}>
        <CommunityContextProvider communityId="">
          <OverlayHost>
            <FullScreenToastContextProvider>
              <SnackbarProvider>{children}</SnackbarProvider>
            </FullScreenToastContextProvider>
          </OverlayHost>
        </CommunityContextProvider>
      </OverlayContexts>
    </MaterialTheme>
  )
}

/** Gives each story a store of samples, and the hosts that its dialogs and messages need. */
export const addAllDecorators = ({decorators = [], ...group}: StoryGroup): StoryGroup => ({
  ...group,
  decorators: [...decorators, WithOverlays, withStore(group.given), SafeAreaProvider],
})
