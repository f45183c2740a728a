import type {TestEvent} from 'node:test/reporters'

/** A test reporter that prints the file and name of each failed test as a JSON array per line. */
export default async function* failedTests(events: AsyncIterable<TestEvent>) {
  for await (const {data, type} of events) {
    if (type !== 'test:fail' || !data.file) continue
    yield `${JSON.stringify([data.file, data.name])}\n`
  }
}
