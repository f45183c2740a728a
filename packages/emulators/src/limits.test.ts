import {RateLimiter} from './limits.ts'
import {Journal} from './persistence/Journal.ts'

it('counts quickly if there are more users than before the last clean-up', () => {
  const limiter = new RateLimiter(new Journal())
  const started = performance.now()
  for (let index = 0; index < 15_000; index += 1) limiter.consume('newChats', `user-${index}`)
  expect(performance.now() - started).toBeLessThan(2000)
})
