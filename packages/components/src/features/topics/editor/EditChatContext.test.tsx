/*
 * Checks which base value accompanies an edited name after the stored one has changed. Both cases
 * type a name, mark it as sent, rename the topic through the real reducer and type again.
 */
import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {type ReactNode, useContext} from 'react'
import {Provider} from 'react-redux'
import {ACTION_UPDATE_THREAD} from '@/model/chat/threadsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {EditChatContext, EditChatContextProvider} from './EditChatContext'

// 'Maps' equals the sent 'Maps ' once trimmed, so it is taken for the user's own save and becomes
// the base. 'Routes' doesn't match, so the base stays 'Shoes' and the conflict can still be
// detected.
it.each([
  ['the user’s own save whose response was lost', 'Maps ', 'Maps'],
  ['the old name after a change by somebody else', 'Routes', 'Shoes'],
])('uses as base value %s', async (_, name, base) => {
  const store = configureStore({reducer: rootReducer})
  const rename = (newName: string) =>
    store.dispatch(
      ACTION_UPDATE_THREAD({communityId: 'run', thread: {name: newName}, threadId: 'topic'}),
    )
  rename('Shoes')
  const {result} = await renderHook(() => useContext(EditChatContext), {
    wrapper: ({children}: {children: ReactNode}) => (
      <Provider store={store}>
        <EditChatContextProvider threadId="topic">{children}</EditChatContextProvider>
      </Provider>
    ),
  })
  const type = (chatName: string) => act(() => result.current[1](state => ({...state, chatName})))
  await type('Maps ')
  // Must follow the typing in a separate act: the function captures the values of its render, and
  // an earlier one would record 'Shoes' as sent.
  await act(() => result.current[2].storeSentValues())
  await act(() => rename(name.trim()))
  await type('Maps and walks')
  expect(result.current[2].baseValues.chatName).toBe(base)
})
