import {createKeyedQueue} from './createKeyedQueue'

it('runs tasks with the same key in order, even if one fails', async () => {
  const enqueue = createKeyedQueue()
  const stored: string[] = []
  const store = (value: string, milliseconds: number, fails = false) =>
    enqueue('m', async () => {
      await new Promise(resolve => setTimeout(resolve, milliseconds))
      stored.push(value)
      if (fails) throw new Error(value)
    })
  await Promise.allSettled([store('on', 20), store('off', 10, true), store('on again', 0)])
  expect(stored).toEqual(['on', 'off', 'on again'])
})
