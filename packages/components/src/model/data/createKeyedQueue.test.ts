import {createKeyedQueue} from './createKeyedQueue'

it('a quick later change waits for a slow earlier one, also where that fails', async () => {
  const inTurn = createKeyedQueue()
  const stored: string[] = []
  const store = (value: string, milliseconds: number, fails = false) =>
    inTurn('m', async () => {
      await new Promise(resolve => setTimeout(resolve, milliseconds))
      stored.push(value)
      if (fails) throw new Error(value)
    })
  await Promise.allSettled([store('on', 20), store('off', 10, true), store('on again', 0)])
  expect(stored).toEqual(['on', 'off', 'on again'])
})
