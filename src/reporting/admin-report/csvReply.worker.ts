/*
 * Splits replies off the main thread, posting one result per message.
 */
import { splitReply } from './csvReply'

onmessage = async ({ data: reply }: MessageEvent<Blob>) => postMessage(splitReply(await reply.text()))
