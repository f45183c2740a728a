import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {attachListener} from '@/model/data/database/attachListener'
import {FirebaseDatabaseError} from '@/model/data/database/FirebaseDatabaseError'
import {EventNotesLoaded} from '@/model/events/eventsActions'
import {selectEventNotes} from '@/model/events/eventsSelectors'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {useNotesListener} from './useNotesListener'

jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))

it('removes the notes of others that a former host still has on the device', async () => {
  const refused = new FirebaseDatabaseError(new Error('Permission denied'))
  jest.mocked(attachListener).mockImplementation((...[, , , , , onError]) => onError?.(refused))
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  const notes = {ann: 'I am allergic to nuts', me: 'Running late'}
  store.dispatch(EventNotesLoaded({eventId: 'picnic', isOfAll: true, notes}))
  await renderHook(() => useNotesListener({eventId: 'picnic', isManager: false, userId: 'me'}), {
    wrapper: ({children}) => <Provider store={store}>{children}</Provider>,
  })
  expect(selectEventNotes(store.getState(), 'picnic')).toEqual({me: 'Running late'})
})
