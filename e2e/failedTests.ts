import type {TestEvent} from 'node:test/reporters'

/** Names each test that failed after its file, one a line, as two values. */
export default async function* failedTests(events: AsyncIterable<TestEvent>) {
  for await (const {data, type} of events) {
    if (type !== 'test:fail' || !data.file) continue
    yield `${JSON.stringify([data.file, data.name])}\n`
  }
}
