import {describeLink} from '../content/webPages.ts'
import type {World} from '../World.ts'
import type {Message} from './threads.ts'

/** Stores a preview of the first link in a message. */
export function storeLinkPreview(
  world: World,
  threadId: string,
  messageId: string,
  {content = ''}: Message,
) {
  const preview = describeLink(world, content.match(/https?:\/\/[^\s]+/)?.[0] ?? '')
  if (!preview) return
  world.database.write({
    [`chatLinkPreviews/${threadId}/${messageId}`]: {
      ...preview,
      createdAt: Date.now(),
      imageHeight: 800,
      imageWidth: 800,
    },
  })
}
