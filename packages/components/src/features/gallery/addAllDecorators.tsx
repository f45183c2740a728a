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

/** Merges the sample data over the initial state, because reducers expect all fields of their slice. */
const createStoryStore = (initialActions: readonly UnknownAction[]) => {
  const reducer = combineReducers(sharedRootReducerConfig())
  const initialState = reducer(undefined, {type: 'gallery/Started'})
  const store = configureStore({
    middleware: getDefaultMiddleware =>
      getDefaultMiddleware({immutableCheck: false, serializableCheck: false}),
    preloadedState: {
      ...initialState,
      communities: {...initialState.communities, ...TestData.communities},
      communityProfiles: {...initialState.communityProfiles, ...TestData.communityProfiles},
      events: {...initialState.events, ...TestData.events},
      marketplaces: {...initialState.marketplaces, ...TestData.marketplaces},
      userProfiles: {...initialState.userProfiles, ...TestData.userProfiles},
    },
    reducer,
  })
  initialActions.forEach(store.dispatch)
  return store
}

export const withStore = (initialActions: readonly UnknownAction[] = []): Decorator =>
  function WithStore({children}) {
    const [store] = useState(() => createStoryStore(initialActions))
    return <Provider store={store}>{children}</Provider>
  }

const withoutAppContexts = (content: ReactNode) => content

/** Hosts a story's overlays within its own frame, without the contexts of the app around it. */
export function WithOverlays({children}: {children: ReactNode}) {
  return (
    <MaterialTheme>
      <OverlayContexts value={withoutAppContexts}>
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

/** Gives each story a store with sample data, and the hosts for its dialogs and snackbars. */
export const addAllDecorators = ({decorators = [], ...group}: StoryGroup): StoryGroup => ({
  ...group,
  decorators: [...decorators, WithOverlays, withStore(group.initialActions), SafeAreaProvider],
})
