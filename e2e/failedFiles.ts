import type {TestEvent} from 'node:test/reporters'

/** Names the files in which a test failed, one a line. */
export default async function* failedFiles(events: AsyncIterable<TestEvent>) {
  const named = new Set<string>()
  for await (const {data, type} of events) {
    if (type !== 'test:fail' || !data.file || named.has(data.file)) continue
    named.add(data.file)
    yield `${data.file}\n`
  }
}
