import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {conflictError} from '@/model/data/calls/refusals'
import {SnackbarDispatchContext} from '@/ui/overlays/snackbar/SnackbarContext'
import {useRecordForm} from './useRecordForm'

type Page = {text: string; title: string}

const withSnackbars = (snackbars: () => void) =>
  function Wrapper({children}: {children: ReactNode}) {
    return <SnackbarDispatchContext value={snackbars}>{children}</SnackbarDispatchContext>
  }

const openForm = async (save: (changes: Partial<Page>) => Promise<unknown>) => {
  const snackbars = jest.fn()
  const hook = await renderHook((record: Page | undefined) => useRecordForm({record, save}), {
    initialProps: undefined,
    wrapper: withSnackbars(snackbars),
  })
  return {
    deliver: (record: Page) => hook.rerender(record),
    form: () => hook.result.current,
    snackbars,
    type: (field: keyof Page, text: string) =>
      act(async () => hook.result.current.setValue(field, text)),
  }
}

it('keeps edited fields, updates the rest, and saves only the changes', async () => {
  const save = jest.fn(async () => undefined)
  const {deliver, form, snackbars, type} = await openForm(save)
  expect(form().values).toBeUndefined()
  expect(await form().submit()).toBe(false)

  await deliver({text: 'old', title: 'Routes'})
  await type('text', 'new')
  await deliver({text: 'by another leader', title: 'Our routes'})
  expect(form().values).toEqual({text: 'new', title: 'Our routes'})
  await type('text', 'newest')

  // The other leader's text isn't overwritten without a warning.
  await act(async () => expect(await form().submit()).toBe(false))
  expect(snackbars).toHaveBeenLastCalledWith(expect.objectContaining({type: 'show'}))
  await act(async () => expect(await form().submit()).toBe(true))
  expect(save.mock.calls).toEqual([
    [
      {text: 'newest'},
      {text: 'newest', title: 'Our routes'},
      {text: 'by another leader', title: 'Our routes'},
    ],
  ])
  // The saved text shows until the record contains it, then newer versions replace it.
  expect(form()).toMatchObject({hasChanges: false, values: {text: 'newest'}})
  await deliver({text: 'newest', title: 'Our routes'})
  await deliver({text: 'newer', title: 'Our routes'})
  expect(form().values?.text).toBe('newer')
})

it('saves once for two presses, keeps what is typed meanwhile, and reports an error', async () => {
  const answer = Promise.withResolvers<void>()
  const save = jest.fn(() => answer.promise)
  const {deliver, form, snackbars, type} = await openForm(save)
  await deliver({text: '', title: 'Routes'})
  await type('title', 'Our routes')
  await act(async () => {
    void form().submit()
    void form().submit()
  })
  expect(save).toHaveBeenCalledTimes(1)
  await type('title', 'Our best routes')
  await act(async () => answer.resolve())
  expect(form().changes).toEqual({title: 'Our best routes'})

  save.mockRejectedValueOnce(new Error('refused'))
  await act(async () => expect(await form().submit()).toBe(false))
  expect(snackbars).toHaveBeenLastCalledWith(expect.objectContaining({type: 'show'}))
  expect(form()).toMatchObject({isSaving: false, values: {title: 'Our best routes'}})

  // A new attempt clears the error.
  await act(async () => expect(await form().submit()).toBe(true))
  expect(snackbars).toHaveBeenLastCalledWith({type: 'clear'})
})

it.each([
  ['its own save whose response was lost', {code: 'unavailable'}, 'first'],
  ['a conflict that the back end has already reported', conflictError(), 'by another leader'],
])('the next press overwrites %s', async (_, failure, stored) => {
  const save = jest.fn(async () => undefined)
  const {deliver, form, type} = await openForm(save)
  await deliver({text: 'old', title: 'Routes'})
  await type('text', 'first ')
  save.mockRejectedValueOnce(failure)
  await act(async () => expect(await form().submit()).toBe(false))
  await type('text', 'second')
  await deliver({text: stored, title: 'Routes'})
  await act(async () => expect(await form().submit()).toBe(true))
})

type Plan = {roleIds: string[]; tickets: Record<string, {closed?: boolean; name: string}>}

it('merges list changes by two people, even if the form only sees them in `readLatest`', async () => {
  const [adult, child] = [{name: 'Adult'}, {name: 'Child'}]
  const plan: Plan = {roleIds: ['hosts', 'guides'], tickets: {adult, child, dog: {name: 'Dog'}}}
  const save = jest.fn(async () => undefined)
  let stored = plan
  const hook = await renderHook(
    (record: Plan) => useRecordForm({readLatest: async () => stored, record, save}),
    {initialProps: plan, wrapper: withSnackbars(jest.fn())},
  )
  const tickets = {adult: {name: 'Grown-up'}, child, vip: {name: 'VIP'}}
  await act(async () => hook.result.current.setValue('tickets', tickets))
  await act(async () => hook.result.current.setValue('roleIds', ['hosts', 'guides', 'cooks']))

  const theirs = {adult: {...adult, closed: true}, dog: {name: 'Dog'}, team: child}
  await hook.rerender({...plan, tickets: theirs})
  const joined = {adult: {closed: true, name: 'Grown-up'}, team: child, vip: {name: 'VIP'}}
  expect(hook.result.current.values?.tickets).toEqual(joined)

  // Another leader has just removed the hosts: they must stay removed.
  stored = {roleIds: ['guides'], tickets: theirs}
  await act(async () => void (await hook.result.current.submit()))
  const saved = {roleIds: ['guides', 'cooks'], tickets: joined}
  expect(save.mock.calls).toEqual([[saved, saved, stored]])
  expect(hook.result.current).toMatchObject({hasChanges: false, values: saved})
  await hook.rerender(stored)
  await hook.rerender(saved)
  expect(hook.result.current.values).toEqual(saved)
})

it('keeps edits to a record that gets deleted, and reports an error on save', async () => {
  const onSaveError = jest.fn()
  const save = jest.fn(async () => undefined)
  type Props = {isGone?: boolean; record?: Page}
  const hook = await renderHook(
    (props: Props) => useRecordForm<Page>({onSaveError, record: undefined, save, ...props}),
    {initialProps: {record: {text: 'old', title: 'Routes'}}, wrapper: withSnackbars(jest.fn())},
  )
  await act(async () => hook.result.current.setValue('text', 'new'))
  await hook.rerender({isGone: true})
  await act(async () => hook.result.current.setValue('title', 'Our routes'))
  expect(hook.result.current.values).toEqual({text: 'new', title: 'Our routes'})
  await act(async () => expect(await hook.result.current.submit()).toBe(false))
  expect(save).not.toHaveBeenCalled()
  expect(onSaveError).toHaveBeenCalledWith(expect.objectContaining({code: 'not-found'}))
})
